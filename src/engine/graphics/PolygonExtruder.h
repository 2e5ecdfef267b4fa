#pragma once

#include "engine/graphics/Mesh.h"

#include <span>

namespace warren::PolygonExtruder {

// A body with the polygon as its front, at -depth / 2, and as its back. The first half of the vertices are the front.
Mesh ExtrudePolygon(std::span<const Vector2> polygon, float depth);

} // namespace warren::PolygonExtruder
