/*
 * Copies pictures into one larger image, row by row, with gaps between neighbours.
 */
#include "offscreen/PictureSheet.h"

#include <algorithm>

namespace warren {

Image PictureSheet(const std::vector<Image>& pictures, int columns) {
    constexpr int Gap = 12;
    const int width = pictures.front().width + Gap;
    const int height = pictures.front().height + Gap;
    const int count = static_cast<int>(pictures.size());
    // Rounds the number of rows up: 5 pictures in 2 columns need (5 + 1) / 2 = 3. No gap follows
    // the last column or row.
    Image sheet(columns * width - Gap, (count + columns - 1) / columns * height - Gap);
    std::ranges::fill(sheet.pixels, Pixel{255, 255, 255, 255});
    for (int i = 0; i < count; ++i) {
        const Image& picture = pictures[static_cast<size_t>(i)];
        for (int y = 0; y < picture.height; ++y)
            std::copy_n(&picture.At(0, y), picture.width, &sheet.At(i % columns * width, i / columns * height + y));
    }
    return sheet;
}

} // namespace warren
