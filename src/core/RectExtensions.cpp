/*
 * Compares, intersects and rounds rectangles by means of their edges.
 */
#include "core/RectExtensions.h"

#include "core/VectorExtensions.h"

#include <algorithm>

namespace warren::RectExtensions {

Rect Intersection(const Rect& a, const Rect& b) {
    // The comparisons are strict, so rectangles that only touch don't overlap: one from x = 0 to 2
    // and one from 2 to 5 give the empty result.
    const bool isOverlapping = b.XMax() > a.x && b.x < a.XMax() && b.YMax() > a.y && b.y < a.YMax();
    if (!isOverlapping)
        return {};

    const float x = std::max(a.x, b.x);
    const float y = std::max(a.y, b.y);
    return {x, y, std::max(0.0f, std::min(a.XMax(), b.XMax()) - x), std::max(0.0f, std::min(a.YMax(), b.YMax()) - y)};
}

bool Contains(const Rect& a, const Rect& b) {
    return a.Contains({b.x, b.y}) && a.Contains({b.XMax(), b.YMax()});
}

// True if there are no corners.
bool Contains(const Rect& rect, std::span<const Vector3> corners) {
    return std::ranges::all_of(corners, [&](const Vector3& corner) { return rect.Contains({corner.x, corner.y}); });
}

Rect WithCorners(std::span<const Vector3, 4> corners) {
    return {corners[0].x, corners[0].y, corners[3].x - corners[0].x, corners[2].y - corners[0].y};
}

Rect Floor(const Rect& rect, int digits) {
    // The lower corner is rounded up and the upper one down, so neither leaves `rect`: with one
    // digit, 0.12 to 0.98 becomes 0.2 to 0.9.
    const Vector2 least = VectorExtensions::Ceil(Vector2{rect.x, rect.y}, digits);
    const Vector2 greatest = VectorExtensions::Floor(Vector2{rect.XMax(), rect.YMax()}, digits);
    return {least.x, least.y, greatest.x - least.x, greatest.y - least.y};
}

} // namespace warren::RectExtensions
