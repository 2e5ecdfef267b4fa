/*
 * Checks where rectangles are placed on a sheet, that the padding is kept between them, and that a
 * crowded sheet is filled well. Rectangles are first inserted and then packed together, and the
 * results are read by index up to the returned count.
 */
#include "engine/graphics/RectanglePacker.h"
#include "engine/Reproducible.h"

#include <gtest/gtest.h>

namespace warren {
namespace {

TEST(RectanglePacker, HasPaddingBetweenRectanglesOnly) {
    RectanglePacker packer(64, 64, 2);
    packer.InsertRectangle(30, 30, "small");
    packer.InsertRectangle(64, 20, "wide");
    // One pixel wider than the sheet, so it is left out and the count below is 2.
    packer.InsertRectangle(65, 1, "too wide");
    EXPECT_EQ(packer.PackRectangles(), 2);
    EXPECT_EQ(packer.GetTextureRect(0), (IntRect{0, 0, 64, 20, "wide"}));
    // The wide rectangle is placed first although it was inserted second. The small one follows at
    // 20 + 2 = 22 and ends at 52, without padding below it.
    EXPECT_EQ(packer.GetTextureRect(1), (IntRect{0, 22, 30, 30, "small"}));
    EXPECT_EQ(packer.GetTextureRect(1).Center(), (Vector2{15, 37}));
    EXPECT_EQ(packer.PackedWidth(), 64);
    EXPECT_EQ(packer.PackedHeight(), 52);
}

TEST(RectanglePacker, FillsTheSheetWithoutOverlaps) {
    constexpr int Size = 512;
    for (const int padding : {0, 3}) {
        Random random(5);
        RectanglePacker packer(Size, Size, padding);
        // About 450,000 pixels in total for a sheet of 262,144, so some rectangles must be left
        // out.
        for (int i = 0; i < 600; ++i)
            packer.InsertRectangle(8 + random.Next(40), 8 + random.Next(40), std::to_string(i));
        const int count = packer.PackRectangles();
        int area = 0;
        for (int i = 0; i < count; ++i) {
            const IntRect& a = packer.GetTextureRect(i);
            area += (a.width + padding) * (a.height + padding);
            EXPECT_TRUE(a.x >= 0 && a.y >= 0 && a.Right() <= Size && a.Bottom() <= Size);
            for (int j = 0; j < i; ++j) {
                const IntRect& b = packer.GetTextureRect(j);
                EXPECT_TRUE(a.x >= b.Right() + padding || b.x >= a.Right() + padding || a.y >= b.Bottom() + padding ||
                            b.y >= a.Bottom() + padding)
                    << a.id << " and " << b.id;
            }
        }
        EXPECT_GT(area, Size * Size * 9 / 10);
    }
}

} // namespace
} // namespace warren
