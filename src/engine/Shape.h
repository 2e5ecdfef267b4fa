#pragma once

#include "engine/Rect.h"

#include <cmath>
#include <optional>

namespace warren {

// A circle or an axis-aligned box. Both are stored as a box (`halfCore`) with a rounded rim around it: a circle's box
// is a point, and a box has no rim. So the same calculations work for both.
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

// In tiles. Positions are rounded to 4 decimals, so any smaller difference than this is a rounding error.
inline constexpr float ShapeTolerance = 0.00005f;

// Whether the distance between the core boxes of the two shapes, without their rims, is less than `reach`.
inline bool AreWithin(const Shape& a, const Shape& b, float reach) {
    const float x = std::abs(a.center.x - b.center.x) - (a.halfCore.x + b.halfCore.x);
    const float y = std::abs(a.center.y - b.center.y) - (a.halfCore.y + b.halfCore.y);
    if (x >= reach || y >= reach)
        return false;
    return x <= 0 || y <= 0 || x * x + y * y < reach * reach;
}

// Whether the shapes share more than an edge. The tolerance keeps rounding errors from making neighbouring tiles
// overlap.
inline bool Overlaps(const Shape& a, const Shape& b) {
    return AreWithin(a, b, a.rim + b.rim - ShapeTolerance);
}

// A point on the edge counts as inside. So a point between two tiles lies in both, never in neither.
inline bool Contains(const Shape& shape, Vector2 point) {
    return AreWithin(shape, Shape::Circle(point, 0), shape.rim + ShapeTolerance);
}

// Where the segment first touches the shape, as a share of the way from `from` to `to`. 0 if `from` is inside the
// shape; empty if the segment misses it.
std::optional<float> Intersection(const Shape& shape, Vector2 from, Vector2 to);

} // namespace warren
