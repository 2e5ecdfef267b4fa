#pragma once

#include "core/Direction.h"

namespace warren {

class GameplayControls;
class LevelEntity;

// What the player's hand can do to his rabbit, apart from steps.
namespace Steering {

// Whether something holds the rabbit that has to let go first.
bool IsHeld(const LevelEntity& player);

// The stick alone only turns the figure, for the eye and for the button that steps where it looks. No replay tells of
// it, so nothing else in the round may know.
void Turn(const LevelEntity& player, const GameplayControls& controls);
Direction LookDirection(const LevelEntity& player);

} // namespace Steering

} // namespace warren
