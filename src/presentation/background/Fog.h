#pragma once

#include "engine/Rect.h"
#include "engine/graphics/DrawList.h"

namespace warren::Fog {

// Over all of the area but the clear part.
void Draw(DrawList& list, Rect area, Rect clear);

} // namespace warren::Fog
