#pragma once

#include "engine/Rect.h"

#include <span>

namespace warren::RectExtensions {

// The all-zero rectangle when the two only touch.
Rect Intersection(const Rect& a, const Rect& b);

// Both corners of b must lie inside a. A rectangle does not contain itself: its upper right corner lies outside.
bool Contains(const Rect& a, const Rect& b);

bool Contains(const Rect& rect, std::span<const Vector3> corners);

// Corners clockwise from the lower left.
Rect WithCorners(std::span<const Vector3, 4> corners);

// The largest rectangle inside whose corners have this many decimals.
Rect Floor(const Rect& rect, int digits);

} // namespace warren::RectExtensions
