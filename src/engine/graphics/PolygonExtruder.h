#pragma once

#include "engine/graphics/Mesh.h"

#include <span>

namespace warren::PolygonExtruder {

// Makes a solid whose front and back have the shape of the polygon. The front is at z = -depth / 2, and the first half
// of the vertices belongs to it.
Mesh ExtrudePolygon(std::span<const Vector2> polygon, float depth);

} // namespace warren::PolygonExtruder
