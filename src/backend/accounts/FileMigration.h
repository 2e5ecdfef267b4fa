#pragma once

#include <string_view>

// Older versions stored the data of all players together. These functions move a player's files into the player's own
// folder.
//
// Each file is moved by a single rename, so an interruption does no harm. A file that exists in the player's folder
// already is never replaced. The old file then stays until a later login finds no such file there.
namespace warren::FileMigration {

// Moves the files that belong to the current player. Call it at each login; other players' files stay where they are.
void MovePlayerFiles();

// Moves the unsaved edits of a level to the folder of the current player, who is opening the level. Only moves edits
// whose file doesn't name a player.
void TakeUpEdits(std::string_view levelId);

} // namespace warren::FileMigration
