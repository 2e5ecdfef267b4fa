#pragma once

#include "engine/graphics/Mesh.h"

#include <span>

namespace warren::PolygonExtruder {

// A solid with the polygon as its front, at z = -depth / 2, and its back. The first half of the vertices belongs to the
// front.
Mesh ExtrudePolygon(std::span<const Vector2> polygon, float depth);

} // namespace warren::PolygonExtruder
