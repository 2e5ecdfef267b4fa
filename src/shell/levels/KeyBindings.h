#pragma once

#include "engine/input/PlayerAction.h"

#include <string_view>
#include <vector>

namespace warren {

class GameplayActionSet;

// The keys that the player has chosen for actions in levels. They are stored with the settings of the device. Arrow
// keys always move, and keys for menus can't be changed.
namespace KeyBindings {

// The names of all actions for which a key can be chosen.
std::vector<std::string_view> Actions();

// The key of the action, whether chosen or default.
Key Of(std::string_view actionName);

bool MayBeChosen(Key key);

// Chooses a key for an action. If another action had this key, it gets the previous key of `actionName`. But an action
// that leaves the level has a second key, and keeps only that. Otherwise a player who presses the previous key by habit
// would leave the level.
void Choose(std::string_view actionName, Key key);
void Forget(); // resets all keys to their defaults

// Replaces the action's first key by the chosen one. Removes keys that are chosen for other actions.
void ApplyTo(PlayerAction& action);
// Applies the chosen keys to all actions of the set. Begins with the default keys, because an earlier call may have
// changed them.
void ApplyTo(GameplayActionSet& actions);

} // namespace KeyBindings

} // namespace warren
