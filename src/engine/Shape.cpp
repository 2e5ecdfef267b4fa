/*
 * Finds where a segment first touches a circle or a box. Intersection() enlarges the shape by
 * ShapeTolerance, so that touching the edge counts despite rounding, and uses the rim to tell a
 * circle from a box.
 */
#include "engine/Shape.h"

#include <algorithm>
#include <cmath>

namespace warren {

namespace {

std::optional<float> CircleIntersection(Vector2 center, float radius, Vector2 from, Vector2 to) {
    const auto dot = [](Vector2 a, Vector2 b) { return a.x * b.x + a.y * b.y; };
    const Vector2 way = to - from;
    const Vector2 start = from - center;
    const float outside = dot(start, start) - radius * radius;
    if (outside <= 0)
        return 0.0f;

    // Finds where the segment enters the circle: the smaller solution t of |start + way * t| = radius.
    const float approach = -dot(start, way);
    const float length2 = dot(way, way);
    const float discriminant = approach * approach - length2 * outside;
    // Moving away or not moving at all is a miss, which also rules out dividing by a zero length.
    if (approach <= 0 || discriminant < 0)
        return {};
    // From (-3, 0) to (1, 0) with radius 1 around the origin: (12 - sqrt(16)) / 16 = 0.5, at x =
    // -1.
    const float t = (approach - std::sqrt(discriminant)) / length2;
    return t <= 1 ? std::optional(t) : std::nullopt;
}

std::optional<float> BoxIntersection(Vector2 center, Vector2 half, Vector2 from, Vector2 to) {
    float enter = 0;
    float leave = 1;
    // Narrows `enter` to `leave` to the part of the way within reach on one axis. Start -3, way 4
    // and reach 1 give 0.75 ± 0.25, so 0.5 to 1.
    const auto clip = [&](float start, float way, float reach) {
        if (way == 0)
            return std::abs(start) <= reach;
        const float toCenter = -start / way;
        const float toEdge = reach / std::abs(way);
        enter = std::max(enter, toCenter - toEdge);
        leave = std::min(leave, toCenter + toEdge);
        return enter <= leave;
    };
    const bool isHit = clip(from.x - center.x, to.x - from.x, half.x) && clip(from.y - center.y, to.y - from.y, half.y);
    return isHit ? std::optional(enter) : std::nullopt;
}

} // namespace

std::optional<float> Intersection(const Shape& shape, Vector2 from, Vector2 to) {
    if (shape.rim > 0)
        return CircleIntersection(shape.center, shape.rim + ShapeTolerance, from, to);
    const Vector2 half = shape.halfCore + Vector2{ShapeTolerance, ShapeTolerance};
    return BoxIntersection(shape.center, half, from, to);
}

} // namespace warren
