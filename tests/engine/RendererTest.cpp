/*
 * Draws small scenes off screen and compares the resulting colours tile by tile. The fixture opens
 * an invisible window, creates a renderer and directs it to a texture of 128 x 128 pixels. A test
 * adds sprites to the list, and Draw() renders them and reads back one pixel per tile. World
 * coordinates run upwards but picture rows run downwards, so a sprite at y = 5 is found in row 7 -
 * 5 = 2.
 */
#include "AllocationCount.h"
#include "GraphicsDriver.h"

#include "engine/PureColors.h"
#include "engine/graphics/Renderer.h"
#include "engine/graphics/TexturePages.h"
#include "engine/graphics/Window.h"

#include <gtest/gtest.h>

namespace warren {
namespace {

constexpr int TileSize = 16;

// Draws a picture of 8 x 8 tiles.
struct RendererTest : testing::Test {
    // Declared first and so destroyed last, after the renderer and the textures that were created
    // while it was open.
    std::unique_ptr<Window> window;
    TexturePages pages;
    std::unique_ptr<Renderer> renderer;
    std::unique_ptr<RenderTexture> target;
    DrawList list;

    void SetUp() override {
        auto opened = Window::Open({.title = "Test", .isOffscreen = true});
        ASSERT_TRUE(opened) << opened.Error();
        window = std::move(*opened);
        KeepGraphicsDriverLoaded();
        auto created = Renderer::Create(pages);
        ASSERT_TRUE(created) << created.Error();
        renderer = std::move(*created);
        target = std::make_unique<RenderTexture>(8 * TileSize, 8 * TileSize);
        renderer->SetTarget(target.get());
        // Draw() doesn't clear the target, so this is where the black background of the tests
        // comes from.
        renderer->Clear({0, 0, 0, 1});
    }

    // A sprite of one tile in this colour, with its pivot in the lower left corner.
    Sprite AddSprite(Pixel color) {
        Image image(TileSize, TileSize);
        std::ranges::fill(image.pixels, color);
        return {"", *pages.Add(image), {0, 0, 1, 1}};
    }

    // Returns the colour in the centre of each tile, in rows from the top.
    Image Draw() {
        // The view is centred on (4, 4) and reaches 4 units to each side, so it shows 0 to 8 and
        // one unit is one tile.
        renderer->Draw(list, {{4, 4}, 4, 1});
        const Image picture = target->Read();
        Image tiles(8, 8);
        for (int y = 0; y < 8; ++y) {
            for (int x = 0; x < 8; ++x)
                tiles.At(x, y) = picture.At(x * TileSize + TileSize / 2, y * TileSize + TileSize / 2);
        }
        return tiles;
    }
};

TEST_F(RendererTest, DrawsHigherLayersInFront) {
    const Sprite red = AddSprite(Red);
    const Sprite green = AddSprite(Green);
    // The first number is the layer and outweighs the second, the order within the layer: {1, 0}
    // is in front of {0, 9}.
    list.Add(red, Transform2D::Of({2, 5}), {1, 0});
    list.Add(green, Transform2D::Of({2, 5}), {0, 9});
    list.Add(red, Transform2D::Of({4, 5}), {0, 3});
    list.Add(green, Transform2D::Of({4, 5}), {0, 3});
    const Image picture = Draw();
    EXPECT_EQ(picture.At(2, 2), Red) << "the sprite on the higher layer must be in front";
    EXPECT_EQ(picture.At(4, 2), Green) << "the sprite added last must be in front";
    EXPECT_EQ(picture.At(3, 2), Black);
}

TEST_F(RendererTest, ClipsTiledSpritesToTheMask) {
    const Sprite red = AddSprite(Red);
    // Covers x from 2 to 5 and y from 2 to 4. Counted from the top, these are the rows 4 and 5.
    list.SetMask(Rect{2, 2, 3, 2});
    list.AddTiled(red, {0, 0, 8, 8}, {0.5f, 0.5f}, {});
    const Image picture = Draw();
    for (int y = 0; y < 8; ++y) {
        for (int x = 0; x < 8; ++x)
            EXPECT_EQ(picture.At(x, y), x >= 2 && x < 5 && y >= 4 && y < 6 ? Red : Black) << x << ", " << y;
    }
}

TEST_F(RendererTest, AddsTexturePages) {
    const Sprite green = AddSprite(Green);
    // The largest picture that fits on a page with a gap on both sides. It leaves no room beside
    // it, so the red sprite has to go to a later page.
    constexpr int Whole = TexturePages::Size - 2 * TexturePages::Gap;
    ASSERT_TRUE(pages.Add(Image(Whole, Whole)));
    const Sprite red = AddSprite(Red);
    ASSERT_GT(red.texels.page, green.texels.page);
    list.Add(green, Transform2D::Of({2, 5}), {});
    list.Add(red, Transform2D::Of({4, 5}), {});
    const Image picture = Draw();
    EXPECT_EQ(picture.At(2, 2), Green);
    EXPECT_EQ(picture.At(4, 2), Red);
}

TEST_F(RendererTest, DrawsSpritesWithTheirOwnTextures) {
    // Gives each sprite a different colour. The largest number is 44, and 5 * 44 = 220 still fits
    // into a byte.
    const auto paint = [](int number) { return Pixel{uint8_t(5 * number), uint8_t(255 - 5 * number), 40, 255}; };
    constexpr int Count = 45;
    std::vector<Sprite> pictures;
    for (int i = 0; i < Count; ++i) {
        Image image(1000, 1000);
        std::ranges::fill(image.pixels, paint(i));
        // With 1000 pixels per unit the picture is one tile large. Its pivot is in the centre,
        // which is why the positions below have 0.5 added.
        pictures.push_back(MakeSprite("", image, 1000));
        const int row = i / 8;
        list.Add(pictures.back(), Transform2D::Of({float(i % 8) + 0.5f, float(row) + 0.5f}), {});
    }
    const Image picture = Draw();
    for (int i = 0; i < Count; ++i)
        EXPECT_EQ(picture.At(i % 8, 7 - i / 8), paint(i)) << i;
}

TEST_F(RendererTest, DrawsARenderTextureAsSprite) {
    const RenderTexture card(2 * TileSize, 2 * TileSize);
    renderer->SetTarget(&card);
    renderer->Clear({0, 0, 0, 0});
    list.Add(AddSprite(Red), Transform2D::Of({0, 1}), {});
    renderer->Draw(list, {{1, 1}, 1, 1});
    // Draw() reads the fixture's target, so the renderer must be directed back to it first. The
    // list still holds the red sprite and has to be emptied as well.
    renderer->SetTarget(target.get());
    list.Clear();
    list.AddRect({0, 0, 8, 8}, {}, {0, 1, 0, 1});
    // The card covers 3 to 5 in both directions. Its red quarter, drawn at (0, 1), thus appears at
    // (3, 4), which is row 3 of the picture.
    list.Add(card.AsSprite({0, 0, 2, 2}), Transform2D::Of({3, 3}), {});
    const Image picture = Draw();
    EXPECT_EQ(picture.At(3, 3), Red) << "the texture's upper left pixel must be red";
    EXPECT_EQ(picture.At(3, 4), Green) << "the background must be visible through the transparent part";
}

TEST_F(RendererTest, DrawsThousandsOfSpritesInOneCall) {
    const Sprite sprites[] = {AddSprite(Red), AddSprite(Green)};
    const auto drawFrame = [&] {
        list.Clear();
        for (int i = 0; i < 5000; ++i)
            list.Add(sprites[i % 2], Transform2D::Of({float(i % 8), float(i % 7)}, float(i)), {i % 5, i % 100});
        list.Sort();
    };
    drawFrame();
    // Discards the calls counted so far, so that the next count covers one Draw() alone.
    renderer->TakeDrawCallCount();
    renderer->Draw(list, {{4, 4}, 4, 1});
    EXPECT_EQ(renderer->TakeDrawCallCount(), 1);

    // The first frame has made the list large enough. Building and sorting an equal frame must
    // reuse that memory.
    const size_t allocations = AllocationCount();
    drawFrame();
    EXPECT_EQ(AllocationCount(), allocations);
}

} // namespace
} // namespace warren
