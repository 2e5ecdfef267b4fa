#pragma once

#include <string>

namespace warren {
class Component;
struct Level;
} // namespace warren

// Friends are invited with an address: where the game is to be had, where one plays together, or that of a level.
namespace warren::Invitation {

// On a backend that is the player's own, which can't be reached from elsewhere.
bool IsAlone();

// Whether there is one to invite to.
bool IsPossible();

// Whether the level can be opened elsewhere.
bool IsPossibleTo(const Level& level);

// The player finds the address in his clipboard, and is told so at the button that he pressed.
void CopyLink(const Component& button);

// Of a published level: it opens in the browser of whoever gets it, or in the game.
void CopyLevelLink(const std::string& sharingToken, const Component& button);

} // namespace warren::Invitation
