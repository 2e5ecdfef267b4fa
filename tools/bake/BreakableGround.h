#pragma once

#include "BakedAnimation.h"
#include "Painting.h"

namespace warren {

// Cracked plates that fall to pieces below whoever leaves them.
void AddBreakableGround(std::vector<Painting>& paintings, BakedEntities& entities);

} // namespace warren
