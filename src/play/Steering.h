#pragma once

#include "core/Direction.h"

namespace warren {

class GameplayControls;
class LevelEntity;

// What the player can do with the rabbit, apart from moving it.
namespace Steering {

// Whether something holds the rabbit, such as ice or a hole, so that the player can't move it now.
bool IsHeld(const LevelEntity& player);

// Turns the rabbit where the controller's stick points. This changes only its picture, and the direction for the button
// that moves the rabbit where it looks. Replays don't contain it, so it must not influence anything else.
void Turn(const LevelEntity& player, const GameplayControls& controls);
Direction LookDirection(const LevelEntity& player);

} // namespace Steering

} // namespace warren
