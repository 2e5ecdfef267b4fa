#pragma once

#include "engine/graphics/DrawList.h"

namespace warren {

// Draws a sprite as a frame of any size: the corners keep their size, edges and middle are stretched. `border` is the
// size of the corners, in the units of the sprite's bounds.
void AddNineSlice(DrawList& list, const Sprite& sprite, float border, Rect area, const Transform2D& place,
                  DrawOrder order, Color color = White);

} // namespace warren
