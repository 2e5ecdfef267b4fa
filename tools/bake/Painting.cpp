/*
 * Turns paintings into pixels by calling `paint` once for each pixel. Threads share out whole
 * paintings, so different `paint` functions can run at the same time and must not change anything
 * they have in common.
 */
#include "Painting.h"

#include "Parallel.h"

#include <algorithm>
#include <cmath>

namespace warren {

namespace {

uint8_t ToByte(float value) {
    return static_cast<uint8_t>(std::lround(std::clamp(value, 0.f, 1.f) * 255));
}

BakedPicture Paint(const Painting& painting) {
    const float scale = static_cast<float>(painting.pixelsPerTile);
    // The pivot is the negated corner of the area, in pixels: an area that starts at -0.5 with 16
    // pixels per tile has it at 8.
    BakedPicture picture{painting.folder, painting.name, {}, {-painting.area.x * scale, -painting.area.y * scale}};
    picture.pixelsPerTile = painting.pixelsPerTile;
    picture.image = Image(static_cast<int>(std::lround(painting.area.width * scale)),
                          static_cast<int>(std::lround(painting.area.height * scale)));
    for (int y = 0; y < picture.image.height; ++y) {
        for (int x = 0; x < picture.image.width; ++x) {
            const Vector2 point{painting.area.x + (static_cast<float>(x) + 0.5f) / scale,
                                painting.area.y + (static_cast<float>(y) + 0.5f) / scale};
            const Color color = painting.paint(point);
            // The bytes hold colours multiplied by alpha. Limiting each colour to 1 first keeps it
            // from exceeding alpha.
            const float alpha = std::clamp(color.a, 0.f, 1.f);
            picture.image.At(x, y) = {ToByte(std::min(color.r, 1.f) * alpha), ToByte(std::min(color.g, 1.f) * alpha),
                                      ToByte(std::min(color.b, 1.f) * alpha), ToByte(alpha)};
        }
    }
    return picture;
}

} // namespace

BakedPictures Paint(const std::vector<Painting>& paintings) {
    // Has its full size from the start, so each call writes only its own element and the order
    // stays that of `paintings`.
    BakedPictures pictures(paintings.size());
    ForEachInParallel(paintings.size(), [&](size_t i) { pictures[i] = Paint(paintings[i]); });
    return pictures;
}

} // namespace warren
