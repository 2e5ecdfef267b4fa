#pragma once

#include <filesystem>
#include <string>
#include <vector>

namespace warren {

// Makes the game known to the player's desktop: it stands among his programs, and links into the game open it, also
// while it doesn't run.
namespace DesktopEntry {

// Starts this program with those arguments from now on. Written only when something has changed.
void Register(const std::vector<std::string>& arguments);

// The value that it gives to an option now; empty without an entry.
std::string ValueOf(const std::string& option);

// What the entry says.
std::string TextFor(const std::filesystem::path& program, const std::vector<std::string>& arguments);

} // namespace DesktopEntry

} // namespace warren
