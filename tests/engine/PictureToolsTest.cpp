/*
 * Checks the tools that trim, bleed, bake and slice pictures. Small images are drawn from rows of
 * letters and the results turned back into letters, so that an expected picture can be read in the
 * test itself. Sprite tests first put their images on texture pages and fetch the pixels from
 * there. Rows run from top to bottom, while offsets and world positions count upwards.
 */
#include "engine/PureColors.h"
#include "engine/graphics/SpriteBaker.h"
#include "engine/graphics/SpriteExtensions.h"
#include "engine/graphics/SpriteSlicer.h"
#include "engine/graphics/TextureExtensions.h"
#include "engine/graphics/TexturePages.h"

#include <gtest/gtest.h>

namespace warren {
namespace {

constexpr Pixel Shade = {0, 0, 0, 128};

// Draws a picture from its rows, the upper one first. "r" is a red pixel, "b" a blue one, "s" a half transparent one.
Image Draw(const std::vector<std::string>& rows) {
    Image image(static_cast<int>(rows.front().size()), static_cast<int>(rows.size()));
    // The index runs row by row, and the length of the first row splits it into row and column.
    // There must be at least one row, and the others must be as long as the first.
    for (size_t i = 0; i < image.pixels.size(); ++i) {
        const char c = rows[i / rows.front().size()][i % rows.front().size()];
        image.pixels[i] = c == 'r' ? Red : c == 'b' ? Blue : c == 's' ? Shade : Pixel{};
    }
    return image;
}

std::string Describe(const Image& image) {
    std::string text;
    for (int y = 0; y < image.height; ++y) {
        for (int x = 0; x < image.width; ++x) {
            const Pixel pixel = image.At(x, y);
            // Any colour other than these three shows as a dot, not just a transparent pixel.
            text += pixel == Red ? 'r' : pixel == Blue ? 'b' : pixel == Shade ? 's' : '.';
        }
        text += '/';
    }
    return text;
}

TEST(TextureExtensions, TrimsEvenNumbersOfPixels) {
    Image image(10, 10);
    EXPECT_TRUE(TextureExtensions::IsEmpty(image));
    EXPECT_FALSE(TextureExtensions::TrimTransparentPixelsFromEdges(image, 8, false))
        << "an image without visible pixels must not be trimmed";

    image.At(5, 4) = Red; // one of the four pixels around the centre
    struct Case {
        int padding;
        int size;
        Vector2 centerOffset;
    };
    // The sizes 2, 6 and 10 mean that 4, 2 and 0 pixels go from each edge, an even number every
    // time. With equal amounts on both sides the centre stays in place, and padding of 9 can't
    // make the image larger than it was.
    for (const Case& c : {Case{0, 2, {0, 0}}, Case{1, 6, {0, 0}}, Case{9, 10, {0, 0}}}) {
        const auto trimmed = TextureExtensions::TrimTransparentPixelsFromEdges(image, c.padding, false);
        ASSERT_TRUE(trimmed);
        EXPECT_EQ(trimmed->texture.width, c.size);
        EXPECT_EQ(trimmed->texture.height, c.size);
        EXPECT_EQ(trimmed->centerOffset, c.centerOffset);
    }

    TextureExtensions::ClearTexture(image);
    image.At(9, 0) = Red;
    const auto corner = TextureExtensions::TrimTransparentPixelsFromEdges(image, 0, true);
    ASSERT_TRUE(corner);
    // Columns 8 and 9 of the upper two rows remain. The one red pixel has also spread to its left
    // and lower neighbours.
    EXPECT_EQ(Describe(corner->texture), "rr/.r/");
    // The centre moves from (5, 5) to (9, 1) in pixels from the upper left, which is 4 to the
    // right and 4 up.
    EXPECT_EQ(corner->centerOffset, (Vector2{4, 4}));
}

TEST(TextureExtensions, BleedsIntoTransparentNeighbours) {
    // Colour spreads by one pixel to the sides, up and down, but not diagonally, and a half
    // transparent pixel keeps its value. In the last case two pixels lie between red and blue, and
    // both take the colour of their vertical neighbour.
    const std::pair<std::vector<std::string>, std::string> cases[] = {
        {{"...", ".r.", "..."}, ".r./rrr/.r./"},
        {{"...", "...", ".r."}, ".../.../rrr/"},
        {{"...", "r..", "..."}, "r../r../r../"},
        {{".....", ".sr..", "....."}, "..r../.srr./..r../"},
        {{".r...", "..b..", "....."}, "rrb../.rbb./..b../"},
    };
    for (const auto& [rows, expected] : cases) {
        Image image = Draw(rows);
        TextureExtensions::BleedEdges(image);
        EXPECT_EQ(Describe(image), expected);
    }
}

TEST(SpriteExtensions, IsTransparentBelowTheThreshold) {
    TexturePages pages;
    // Takes up space first, so the sprite below shares the pages with another picture.
    pages.Add(Draw({"rr", "rr"}));
    const Sprite sprite = {"", *pages.Add(Draw({"r...", "..s.", "....", "...r"})), {}};
    EXPECT_EQ(Describe(SpriteExtensions::GetPixels(sprite, pages)), "r.../..s./..../...r/");
    // Three of 16 pixels are visible. Whether the half transparent one counts fully or by its
    // alpha, the share is between 0.156 and 0.1875, so the two thresholds lie on either side.
    EXPECT_TRUE(SpriteExtensions::IsTransparent(sprite, pages, 0.2f));
    EXPECT_FALSE(SpriteExtensions::IsTransparent(sprite, pages, 0.15f));
    EXPECT_TRUE(SpriteExtensions::IsTransparent({}, pages, 0));
}

TEST(SpriteBaker, PaintsOnlyOnOpaquePixels) {
    const Image destination = Draw({"rrr", "rs.", "rrr"});
    EXPECT_EQ(Describe(SpriteBaker::BakeTexture(Draw({"bbb", "bbb", "bsb"}), destination, {0, 0})), "bbb/bs./brb/");
    // The offset is measured from the lower left corners. At (2, -1) just the source's upper left
    // pixel meets the picture, in its lower right corner, and the rest is cut off.
    EXPECT_EQ(Describe(SpriteBaker::BakeTexture(Draw({"bb", "bb"}), destination, {2, -1})), "rrr/rs./rrb/");
    EXPECT_EQ(Describe(SpriteBaker::BakeTexture(Draw({"bb", "bb"}), destination, {-1, 2})), "brr/rs./rrr/");
    EXPECT_EQ(Describe(SpriteBaker::BakeTexture(Draw({"b"}), destination, {30, 30})), "rrr/rs./rrr/");
}

TEST(SpriteBaker, PaintsSpritesAtTheirWorldPositions) {
    TexturePages pages;
    const Sprite source = {"", *pages.Add(Draw({"b"})), {-0.5f, -0.5f, 1, 1}};
    const Sprite destination = {"", *pages.Add(Draw({"rr", "rr"})), {-1, -1, 2, 2}};
    // The destination covers x from 4 to 6 and y from 5 to 7, and the source x from 5 to 6 and y
    // from 6 to 7. That is the upper right pixel.
    const Sprite baked = SpriteBaker::BakeSprite(source, {5.5f, 6.5f}, destination, {5, 6}, pages);
    EXPECT_EQ(Describe(SpriteExtensions::GetPixels(baked, pages)), "rb/rr/");
    // The result's origin is its upper left corner, unlike that of the destination, which is its
    // centre.
    EXPECT_EQ(baked.bounds, (Rect{0, -2, 2, 2}));
}

TEST(SpriteSlicer, SlicesCoverTheirPartOfTheSprite) {
    TexturePages pages;
    const Sprite sprite = {"", *pages.Add(Draw({"rrbb", "rrbb", "s..s", "...."})), {-1, -1, 2, 2}};
    // The sprite covers 9 to 11 on both axes with 2 pixels per unit. The first area reaches beyond
    // the top and is cut to 2 x 2 pixels, the second is one pixel wide, and the third misses the
    // sprite.
    const Rect areas[] = {{9, 10, 1, 5}, {10, 9, 0.5f, 1}, {20, 20, 1, 1}};
    std::vector<Vector2> positions;
    const std::vector<Sprite> slices = SpriteSlicer::Slice(sprite, {10, 10}, areas, positions);
    ASSERT_EQ(slices.size(), 3);
    EXPECT_EQ(Describe(SpriteExtensions::GetPixels(slices[0], pages)), "rr/rr/");
    EXPECT_EQ(slices[0].bounds, (Rect{0, 0, 1, 1}));
    EXPECT_EQ(Describe(SpriteExtensions::GetPixels(slices[1], pages)), "././");
    EXPECT_EQ(SpriteExtensions::GetPixels(slices[2], pages).width, 0);
    // An area that misses still gives an empty slice, here placed at the sprite's lower left
    // corner, so slices and positions keep the indices of their areas.
    EXPECT_EQ(positions, (std::vector<Vector2>{{9, 10}, {10, 9}, {9, 9}}));
}

} // namespace
} // namespace warren
