/*
 * Cuts a sprite by narrowing its texel rectangle, so no pixels are copied. Each area is turned
 * from world units into whole pixels from the sprite's lower left corner, and these give both the
 * slice's texels and its position.
 */
#include "engine/graphics/SpriteSlicer.h"

#include <algorithm>
#include <cmath>

namespace warren::SpriteSlicer {

std::vector<Sprite> Slice(const Sprite& sprite, Vector2 position, std::span<const Rect> areas,
                          std::vector<Vector2>& slicePositions) {
    const Texels& texels = sprite.texels;
    const int width = texels.right - texels.left;
    const int height = texels.bottom - texels.top;
    const Vector2 corner = position + Vector2{sprite.bounds.x, sprite.bounds.y};
    // Used for both axes. With 100 pixels over 2 units it is 50, so a distance of 0.5 becomes 25,
    // and one of 3 is clamped from 150 to 100.
    const float pixelsPerUnit = width > 0 ? static_cast<float>(width) / sprite.bounds.width : 1;
    const auto toPixel = [pixelsPerUnit](float distance, int size) {
        return static_cast<int>(std::lround(std::clamp(distance * pixelsPerUnit, 0.f, static_cast<float>(size))));
    };

    std::vector<Sprite> slices;
    slicePositions.clear();
    for (const Rect& area : areas) {
        const int left = toPixel(area.x - corner.x, width);
        const int right = toPixel(area.XMax() - corner.x, width);
        const int bottom = toPixel(area.y - corner.y, height); // `bottom` and `top` count from the lower edge
        const int top = toPixel(area.YMax() - corner.y, height);

        Sprite& slice = slices.emplace_back();
        // Added before the test below, so that slices and positions keep the index of their area.
        slicePositions.push_back(corner);
        if (left == right || bottom == top)
            continue;
        // Texel rows count downwards: in a sprite with rows 0 to 40, `bottom` 5 and `top` 30 give
        // rows 10 to 35.
        slice.texels = {texels.page, static_cast<uint16_t>(texels.left + left),
                        static_cast<uint16_t>(texels.bottom - top), static_cast<uint16_t>(texels.left + right),
                        static_cast<uint16_t>(texels.bottom - bottom)};
        slice.texture = sprite.texture;
        slice.bounds = {0, 0, static_cast<float>(right - left) / pixelsPerUnit,
                        static_cast<float>(top - bottom) / pixelsPerUnit};
        slicePositions.back() =
            corner + Vector2{static_cast<float>(left), static_cast<float>(bottom)} * (1 / pixelsPerUnit);
    }
    return slices;
}

} // namespace warren::SpriteSlicer
