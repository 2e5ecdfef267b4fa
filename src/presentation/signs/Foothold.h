#pragma once

#include "engine/Vector.h"

namespace warren {

class LevelEntity;

// What awaits a rabbit that jumps off now.
namespace Foothold {

// On which ground it would land there, which may only just arrive; null for none.
const LevelEntity* At(Vector2 center, const LevelEntity& jumper);

// Whether land grows under it wherever it would fall.
bool BringsLand(const LevelEntity& rabbit);

// What the rabbit would run into there; null for nothing but what is ignored.
const LevelEntity* ObstacleAt(Vector2 place, const LevelEntity& rabbit, const LevelEntity* ignored = nullptr);

// Whether something on the ground throws it back or hurts it. What can be pushed doesn't.
bool IsBarred(const LevelEntity& ground, const LevelEntity& rabbit);

} // namespace Foothold

} // namespace warren
