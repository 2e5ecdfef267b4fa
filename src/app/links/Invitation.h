#pragma once

// Friends are invited with the address of the game's website.
namespace warren::Invitation {

// Whether there is a website.
bool IsPossible();

// The player finds the address in his clipboard, and is told so.
void CopyLink();

} // namespace warren::Invitation
