#pragma once

#include "core/Direction.h"

namespace warren {

class GameplayControls;
class LevelEntity;

// Whether the player can move the rabbit, and where the rabbit looks.
namespace Steering {

// Whether something holds the rabbit, such as ice or a hole, so that the player can't move it now.
bool IsHeld(const LevelEntity& player);

// Turns the rabbit to where the controller's stick points. That is also where the controller's move button then moves
// it. Replays don't contain the turn, so it must influence nothing else.
void Turn(const LevelEntity& player, const GameplayControls& controls);
Direction LookDirection(const LevelEntity& player);

} // namespace Steering

} // namespace warren
