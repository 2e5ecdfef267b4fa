#pragma once

#include "engine/graphics/DrawList.h"

namespace warren {

// A picture for frames of any size: its corners keep theirs, the rest is stretched. The corners reach `border` inwards
// from each edge of the picture.
void AddNineSlice(DrawList& list, const Sprite& sprite, float border, Rect area, const Transform2D& place,
                  DrawOrder order, Color color = White);

} // namespace warren
