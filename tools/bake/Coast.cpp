/*
 * Describes the outline of a tile as a signed distance. OfSides and OfInnerCorner fill different
 * fields, by which Distance and Area choose between a rounded box and a rounded notch.
 */
#include "Coast.h"

#include <algorithm>
#include <cmath>

namespace warren {

namespace {

constexpr float Edge = 0.5f;
constexpr float Endless = 8; // replaces Edge for sides that continue in the next tile, so that they have no outline

} // namespace

Coast Coast::OfSides(unsigned openSides, float radius) {
    Coast coast;
    coast._openSides = openSides;
    coast._radius = radius;
    return coast;
}

Coast Coast::OfInnerCorner(Vector2 direction, float radius) {
    Coast coast;
    coast._corner = direction;
    coast._radius = radius;
    return coast;
}

float Coast::Distance(Vector2 point, float drop) const {
    if (IsInnerCorner()) {
        // Only corners that point south have an edge that `drop` can move.
        const float south = _corner.y > 0 ? Edge + drop : -Edge;
        const float x = _radius - (point.x - _corner.x * Edge) * _corner.x;
        const float y = _radius - (point.y - south) * _corner.y;
        // This is the rounded box of the missing neighbour with its sign reversed, so that the
        // land is inside and the gap outside.
        return _radius - std::hypot(std::max(x, 0.f), std::max(y, 0.f)) - std::min(std::max(x, y), 0.f);
    }
    const auto end = [this](Side side, float open) { return IsOpen(side) ? open : Endless; };
    const float left = -end(West, Edge);
    const float right = end(East, Edge);
    const float top = -end(North, Edge);
    const float bottom = end(South, Edge + drop);
    // Shrinking the box by the radius here and subtracting the radius from the result rounds the
    // corners without moving the straight edges.
    const float x = std::abs(point.x - (left + right) / 2) - (right - left) / 2 + _radius;
    const float y = std::abs(point.y - (top + bottom) / 2) - (bottom - top) / 2 + _radius;
    return std::hypot(std::max(x, 0.f), std::max(y, 0.f)) + std::min(std::max(x, y), 0.f) - _radius;
}

Rect Coast::Area(float margin) const {
    // A square centred on the tile's corner point, which is empty if the margin is 0.
    if (IsInnerCorner())
        return {_corner.x * Edge - margin, _corner.y * Edge - margin, 2 * margin, 2 * margin};
    const auto end = [&](Side side) { return IsOpen(side) ? Edge + margin : Edge; };
    return {-end(West), -end(North), end(West) + end(East), end(North) + end(South)};
}

std::string SidesName(unsigned openSides) {
    std::string name;
    // The letters follow the bits of Side: 6 is East and South, which gives "es".
    for (unsigned i = 0; i < 4; ++i) {
        if (openSides & 1u << i)
            name += "nesw"[i];
    }
    return name.empty() ? "c" : name;
}

} // namespace warren
