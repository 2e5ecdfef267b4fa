#pragma once

#include "BakedAnimation.h"
#include "Painting.h"

namespace warren {

// Adds the ice that lies on the ground.
void AddIce(std::vector<Painting>& paintings, BakedEntities& entities);

} // namespace warren
