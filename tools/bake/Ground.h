#pragma once

#include "BakedAnimation.h"
#include "Painting.h"

namespace warren {

// The land itself: what is walked on, the earth below it, and the foam where it meets the liquid.
void AddGround(std::vector<Painting>& paintings, BakedEntities& entities);

} // namespace warren
