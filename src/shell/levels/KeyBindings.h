#pragma once

#include "engine/input/PlayerAction.h"

#include <string_view>
#include <vector>

namespace warren {

class GameplayActionSet;

// The keys that the player has chosen for what he does in a level, kept with the settings of his device. The arrows
// always move, and keys that lead through menus stay what they are.
namespace KeyBindings {

// The names of all actions for which a key can be chosen.
std::vector<std::string_view> Actions();

// That of the action, chosen or not.
Key Of(std::string_view actionName);

bool MayBeChosen(Key key);

// What had that key gets the one that the action gives up. A button that has another keeps to that: who still presses
// the old one wants to move, and not to leave the level.
void Choose(std::string_view actionName, Key key);
void Forget();

// In place of the action's first key. One that is now wanted elsewhere leaves it.
void ApplyTo(PlayerAction& action);
// Which may have been changed before.
void ApplyTo(GameplayActionSet& actions);

} // namespace KeyBindings

} // namespace warren
