#pragma once

#include <filesystem>

namespace warren {

// Where everything lies that the program keeps for its player.
namespace DataFolder {

// $XDG_DATA_HOME/warren, or ~/.local/share/warren. It may not exist yet; Files::Write makes it.
std::filesystem::path Path();

// For tests and tools: another folder from now on; an empty path returns to the player's own.
void Override(std::filesystem::path folder);

} // namespace DataFolder

} // namespace warren
