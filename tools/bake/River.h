#pragma once

#include "BakedAnimation.h"
#include "Painting.h"

namespace warren {

// Streaks of foam that show where a river flows. They are white, for the game to give them the colour of a theme's
// foam, and leave their tile to the north: the game turns them.
void AddRiver(std::vector<Painting>& paintings, BakedEntities& entities);

} // namespace warren
