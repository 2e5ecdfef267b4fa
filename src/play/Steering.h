#pragma once

namespace warren {

class GameplayControls;
class LevelEntity;

// What the player's hand can do to his rabbit, apart from steps.
namespace Steering {

// Whether something holds the rabbit that has to let go first.
bool IsHeld(const LevelEntity& player);

// The stick alone only turns the rabbit, for the eye and for the button that steps where it looks. Nothing in a round
// depends on where the rabbit looks: no replay tells of it.
void Turn(const LevelEntity& player, const GameplayControls& controls);

} // namespace Steering

} // namespace warren
