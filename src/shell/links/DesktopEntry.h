#pragma once

#include <filesystem>
#include <string>
#include <vector>

namespace warren {

// Registers the game with the desktop: it appears among the installed programs, and links into the game start it.
namespace DesktopEntry {

// Sets the command that starts the game: this program with these arguments. Writes the entry only if it has changed.
void Register(const std::vector<std::string>& arguments);

// The current value of an option in the entry; empty if there is no entry.
std::string ValueOf(const std::string& option);

// The contents of the entry.
std::string TextFor(const std::filesystem::path& program, const std::vector<std::string>& arguments);

} // namespace DesktopEntry

} // namespace warren
