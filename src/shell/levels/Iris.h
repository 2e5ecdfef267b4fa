#pragma once

#include "engine/Color.h"
#include "engine/graphics/DrawList.h"

namespace warren {

// The sea closes over the land but for a round hole, in a view whose upper edge is 1 and whose middle is 0.
namespace Iris {

// From 0, closed, to 1, when nothing is covered.
void Draw(DrawList& list, Vector2 center, float openness, float aspect, Color sea, Color foam);

} // namespace Iris

} // namespace warren
