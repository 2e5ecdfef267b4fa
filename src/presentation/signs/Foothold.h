#pragma once

#include "engine/Vector.h"

namespace warren {

class LevelEntity;

// What awaits a rabbit that jumps off now.
namespace Foothold {

// On which ground it would land there, which may only just arrive; null for none.
const LevelEntity* At(Vector2 center, const LevelEntity& jumper);

// What the rabbit would run into there; null for nothing but what is ignored.
const LevelEntity* ObstacleAt(Vector2 place, const LevelEntity& rabbit, const LevelEntity* ignored = nullptr);

} // namespace Foothold

} // namespace warren
