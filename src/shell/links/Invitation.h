#pragma once

#include <string>

namespace warren {
class Component;
struct Level;
} // namespace warren

// Creates links with which players invite their friends: to the game's website, to this server, or to a level.
namespace warren::Invitation {

// Whether the game uses its own backend, which other players can't reach.
bool IsAlone();

// Whether there is an address to invite friends to.
bool IsPossible();

// Whether other players can open the level.
bool IsPossibleTo(const Level& level);

// Copies the address for invitations to the clipboard, and says so at the button.
void CopyLink(const Component& button);

// Copies a link to a published level to the clipboard, and says so at the button. The link opens in a browser or in the
// game.
void CopyLevelLink(const std::string& sharingToken, const Component& button);

} // namespace warren::Invitation
