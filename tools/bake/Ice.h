#pragma once

#include "BakedAnimation.h"
#include "Painting.h"

namespace warren {

// The glossy ice that lies on the ground.
void AddIce(std::vector<Painting>& paintings, BakedEntities& entities);

} // namespace warren
