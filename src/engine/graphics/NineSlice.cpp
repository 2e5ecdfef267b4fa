#include "engine/graphics/NineSlice.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace warren {

namespace {

using Cuts = std::array<uint16_t, 4>;

// If the middle is drawn smaller than it is in the sprite, uses only as many texels as fit, taken from its centre.
// Shrinking all of it would look blurred, and neighbouring pixels would bleed in.
Cuts MiddleOf(const Cuts& cuts, float texels) {
    const int all = cuts[2] - cuts[1];
    const int left = std::clamp(static_cast<int>(std::ceil(texels)), std::min(1, std::abs(all)), std::abs(all));
    const int gap = (std::abs(all) - left) / 2 * (all < 0 ? -1 : 1);
    return {cuts[0], static_cast<uint16_t>(cuts[1] + gap), static_cast<uint16_t>(cuts[2] - gap), cuts[3]};
}

} // namespace

void AddNineSlice(DrawList& list, const Sprite& sprite, float border, Rect area, const Transform2D& place,
                  DrawOrder order, Color color) {
    const Texels& texels = sprite.texels;
    const float texelsPerUnit = static_cast<float>(texels.right - texels.left) / sprite.bounds.width;
    const long half = (texels.right - texels.left) / 2; // maximum width of a corner; wider corners would overlap
    const auto inset = static_cast<uint16_t>(std::min(std::lround(border * texelsPerUnit), half));
    const float corner = std::min({border, area.width / 2, area.height / 2});

    const auto cut = [](auto from, auto to, auto step) {
        return std::array{from, static_cast<decltype(from)>(from + step), static_cast<decltype(from)>(to - step), to};
    };
    const std::array x = cut(area.x, area.XMax(), corner);
    const std::array y = cut(area.y, area.YMax(), corner);
    const std::array u = cut(texels.left, texels.right, inset);
    const std::array v = cut(texels.bottom, texels.top, -inset);
    const Cuts middleU = MiddleOf(u, (x[2] - x[1]) * texelsPerUnit);
    const Cuts middleV = MiddleOf(v, (y[2] - y[1]) * texelsPerUnit);
    for (size_t row = 0; row < 3; ++row) {
        const Cuts& down = row == 1 ? middleV : v;
        for (size_t column = 0; column < 3; ++column) {
            const Cuts& across = column == 1 ? middleU : u;
            Sprite part;
            part.texels = {texels.page, across[column], down[row + 1], across[column + 1], down[row]};
            part.texture = sprite.texture;
            part.bounds = {x[column], y[row], x[column + 1] - x[column], y[row + 1] - y[row]};
            list.Add(part, place, order, color);
        }
    }
}

} // namespace warren
