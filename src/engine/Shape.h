#pragma once

#include "engine/Rect.h"

#include <cmath>
#include <optional>

namespace warren {

// A circle or an upright box. Both are a core with a rim: the circle is a point with a rim of its radius, the box has
// no rim. So one short test serves every pair.
struct Shape {
    Vector2 center;
    Vector2 halfCore;
    float rim = 0;

    static Shape Circle(Vector2 center, float radius) { return {center, {}, radius}; }
    static Shape Box(Vector2 center, Vector2 size) { return {center, size * 0.5f, 0}; }
    static Shape Box(const Rect& rect) {
        return Box({rect.x + rect.width * 0.5f, rect.y + rect.height * 0.5f}, {rect.width, rect.height});
    }

    Shape MovedBy(Vector2 way) const { return {center + way, halfCore, rim}; }
    Rect Bounds() const {
        const Vector2 half = {halfCore.x + rim, halfCore.y + rim};
        return {center.x - half.x, center.y - half.y, 2 * half.x, 2 * half.y};
    }

    friend bool operator==(const Shape&, const Shape&) = default;
};

// Positions come rounded to 4 decimals; whatever is smaller than half a step is noise of single precision.
inline constexpr float ShapeTolerance = 0.00005f;

// Whether the cores come closer to each other than `reach`.
inline bool AreWithin(const Shape& a, const Shape& b, float reach) {
    const float x = std::abs(a.center.x - b.center.x) - (a.halfCore.x + b.halfCore.x);
    const float y = std::abs(a.center.y - b.center.y) - (a.halfCore.y + b.halfCore.y);
    if (x >= reach || y >= reach)
        return false;
    return x <= 0 || y <= 0 || x * x + y * y < reach * reach;
}

// Areas overlap when they share more than an edge: neighbouring tiles don't, wherever both have moved to.
inline bool Overlaps(const Shape& a, const Shape& b) {
    return AreWithin(a, b, a.rim + b.rim - ShapeTolerance);
}

// Points and lines have no area, so an edge is enough: what stands between two tiles stands on both, never on none.
inline bool Contains(const Shape& shape, Vector2 point) {
    return AreWithin(shape, Shape::Circle(point, 0), shape.rim + ShapeTolerance);
}

// How far along the segment the shape begins, from 0 (`from` lies in it) to 1; nothing when the segment misses it.
std::optional<float> Intersection(const Shape& shape, Vector2 from, Vector2 to);

} // namespace warren
