#pragma once

#include "engine/Rect.h"
#include "engine/graphics/DrawList.h"

namespace warren::Fog {

// Covers the area with fog, except for the part `clear`.
void Draw(DrawList& list, Rect area, Rect clear);

} // namespace warren::Fog
