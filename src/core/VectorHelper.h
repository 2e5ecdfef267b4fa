#pragma once

#include "engine/Vector.h"

#include <optional>

namespace warren::VectorHelper {

// A point of the box between the two, from the shared generator: for decoration only.
Vector2 RandomBetween(Vector2 from, Vector2 to);

// Whether the segments p1-p2 and p3-p4 touch; parallel ones never do.
bool LineSegmentIntersection(Vector2 p1, Vector2 p2, Vector2 p3, Vector2 p4);

// The point where they do.
std::optional<Vector2> GetLineIntersection(Vector2 p1, Vector2 p2, Vector2 p3, Vector2 p4);

// Whether the rays cross ahead of both origins.
bool GetRaysIntersect(Vector2 originA, Vector2 directionA, Vector2 originB, Vector2 directionB);

} // namespace warren::VectorHelper
