/*
 * Packs small single-coloured images into sheets and checks the number, size and pixels of the
 * results. One test fixes the sheet size chosen with and without the square option, the other what
 * happens at the size limit and with images that cannot be placed.
 */
#include "core/SpriteSheetGenerator.h"

#include <gtest/gtest.h>

namespace warren {
namespace {

using namespace SpriteSheetGenerator;

// Makes an opaque grey image, so its pixels differ from the transparent default that free space in
// a sheet must have.
Image Filled(int width, int height, uint8_t value) {
    Image image(width, height);
    image.pixels.assign(image.pixels.size(), {value, value, value, 255});
    return image;
}

TEST(SpriteSheetGenerator, FindsTheSmallestSheet) {
    const Image big = Filled(250, 250, 1);
    const Textures two = {{"a", &big}, {"b", &big}};
    struct Case {
        bool square;
        int width;
        int height;
    };
    // Two images of 250 need at least 500 by 250, which fits into 512 by 256; the square option
    // raises the height to 512 as well.
    for (const Case& c : {Case{false, 512, 256}, Case{true, 512, 512}}) {
        const auto sheets = GenerateSpriteSheets(two, 1024, 2, c.square);
        ASSERT_EQ(sheets.size(), 1);
        EXPECT_EQ(sheets[0].packedTexture.width, c.width);
        EXPECT_EQ(sheets[0].packedTexture.height, c.height);
    }
}

TEST(SpriteSheetGenerator, FillsSheetsAndSkipsTexturesThatAreTooLarge) {
    const Image full = Filled(64, 64, 1);
    const Image small = Filled(10, 6, 2);
    const Image tooWide = Filled(65, 1, 3);
    const Image nothing;
    // "full" takes up the whole limit of 64 by 64, which pushes "small" to a second sheet. One
    // image is a single pixel too wide and one is empty; neither may get a sheet.
    const auto sheets = GenerateSpriteSheets(
        {{"full", &full}, {"small", &small}, {"too wide", &tooWide}, {"nothing", &nothing}}, 64, 2, false);
    ASSERT_EQ(sheets.size(), 2);
    EXPECT_EQ(sheets[0].atlasAssets.front().name, "full");
    const SpriteSheet& last = sheets[1];
    const AtlasAsset& asset = last.atlasAssets.front();
    EXPECT_EQ(asset.name, "small");
    EXPECT_EQ(asset.width, 10);
    for (int y = 0; y < last.packedTexture.height; ++y) {
        for (int x = 0; x < last.packedTexture.width; ++x) {
            // The upper bounds are exclusive: with x = 0 and a width of 10, columns 0 to 9 belong
            // to the image.
            const bool isInside = static_cast<float>(x) >= asset.x && static_cast<float>(x) < asset.x + asset.width &&
                                  static_cast<float>(y) >= asset.y && static_cast<float>(y) < asset.y + asset.height;
            // Checks the free space too, so a pixel copied outside the reported area is found.
            // ASSERT stops at the first wrong pixel instead of reporting each one.
            ASSERT_EQ(last.packedTexture.At(x, y), isInside ? small.At(0, 0) : Pixel{}) << x << ", " << y;
        }
    }
    EXPECT_TRUE(GenerateSpriteSheets({}, 64, 2, false).empty());
}

} // namespace
} // namespace warren
