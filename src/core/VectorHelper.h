#pragma once

#include "engine/Vector.h"

#include <optional>

namespace warren::VectorHelper {

// A random point in the box with these two corners. Replays don't reproduce it, so the simulation must not call this.
Vector2 RandomBetween(Vector2 from, Vector2 to);

// Whether the segments p1-p2 and p3-p4 touch. Always false for parallel ones.
bool LineSegmentIntersection(Vector2 p1, Vector2 p2, Vector2 p3, Vector2 p4);

// The point where the two segments touch. Empty if they don't.
std::optional<Vector2> GetLineIntersection(Vector2 p1, Vector2 p2, Vector2 p3, Vector2 p4);

// Whether the two rays cross in front of both origins.
bool GetRaysIntersect(Vector2 originA, Vector2 directionA, Vector2 originB, Vector2 directionB);

} // namespace warren::VectorHelper
