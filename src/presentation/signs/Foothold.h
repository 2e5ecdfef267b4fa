#pragma once

#include "engine/Vector.h"

namespace warren {

class LevelEntity;

// What awaits a rabbit that jumps off now.
namespace Foothold {

// On which ground it would land there, which may only just arrive; null for none.
const LevelEntity* At(Vector2 center, const LevelEntity& jumper);

// Whether something on the ground throws it back or hurts it. What can be pushed doesn't.
bool IsBarred(const LevelEntity& ground, const LevelEntity& rabbit);

} // namespace Foothold

} // namespace warren
