#pragma once

#include "engine/Rect.h"

#include <span>

namespace warren::RectExtensions {

// Returns an empty rectangle at (0, 0) if the two don't overlap.
Rect Intersection(const Rect& a, const Rect& b);

// Whether both corners of b are inside a. A rectangle doesn't contain itself, because its upper and right edges count
// as outside.
bool Contains(const Rect& a, const Rect& b);

bool Contains(const Rect& rect, std::span<const Vector3> corners);

// Creates a rectangle from its corners, which must be in clockwise order from the lower left.
Rect WithCorners(std::span<const Vector3, 4> corners);

// The largest rectangle inside this one whose corners have at most this many decimals.
Rect Floor(const Rect& rect, int digits);

} // namespace warren::RectExtensions
