#pragma once

#include <string>

// Friends are invited with the address of the game's website, or with that of a level.
namespace warren::Invitation {

// Whether there is a website.
bool IsPossible();

// The player finds the address in his clipboard, and is told so.
void CopyLink();

// Of a published level: it opens in the browser of whoever gets it, or in the game.
void CopyLevelLink(const std::string& sharingToken);

} // namespace warren::Invitation
