#pragma once

#include "BakedAnimation.h"
#include "Painting.h"

namespace warren {

// Adds cracked plates, which break when something leaves them.
void AddBreakableGround(std::vector<Painting>& paintings, BakedEntities& entities);

} // namespace warren
