#include "engine/graphics/NineSlice.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace warren {

void AddNineSlice(DrawList& list, const Sprite& sprite, float border, Rect area, const Transform2D& place,
                  DrawOrder order, Color color) {
    const Texels& texels = sprite.texels;
    const float texelsPerUnit = static_cast<float>(texels.right - texels.left) / sprite.bounds.width;
    const long half = (texels.right - texels.left) / 2; // beyond it the middle would be drawn the wrong way round
    const auto inset = static_cast<uint16_t>(std::min(std::lround(border * texelsPerUnit), half));
    const float corner = std::min({border, area.width / 2, area.height / 2});

    const auto cut = [](auto from, auto to, auto step) {
        return std::array{from, static_cast<decltype(from)>(from + step), static_cast<decltype(from)>(to - step), to};
    };
    const std::array x = cut(area.x, area.XMax(), corner);
    const std::array y = cut(area.y, area.YMax(), corner);
    const std::array u = cut(texels.left, texels.right, inset);
    const std::array v = cut(texels.bottom, texels.top, -inset);
    for (size_t row = 0; row < 3; ++row) {
        for (size_t column = 0; column < 3; ++column) {
            Sprite part;
            part.texels = {texels.page, u[column], v[row + 1], u[column + 1], v[row]};
            part.texture = sprite.texture;
            part.bounds = {x[column], y[row], x[column + 1] - x[column], y[row + 1] - y[row]};
            list.Add(part, place, order, color);
        }
    }
}

} // namespace warren
