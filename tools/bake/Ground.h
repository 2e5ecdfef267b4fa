#pragma once

#include "BakedAnimation.h"
#include "Painting.h"

namespace warren {

// Adds the land: its surface, the earth below, and the foam where it meets the liquid.
void AddGround(std::vector<Painting>& paintings, BakedEntities& entities);

} // namespace warren
