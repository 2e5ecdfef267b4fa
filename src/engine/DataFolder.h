#pragma once

#include <filesystem>

namespace warren {

// The folder for all files that the program keeps for the player.
namespace DataFolder {

// $XDG_DATA_HOME/warren, or ~/.local/share/warren. It may not exist yet; Files::Write creates it.
std::filesystem::path Path();

// Uses another folder from now on, for tests and tools. An empty path restores the player's own.
void Override(std::filesystem::path folder);

} // namespace DataFolder

} // namespace warren
