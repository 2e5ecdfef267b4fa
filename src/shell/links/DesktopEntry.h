#pragma once

#include <filesystem>
#include <string>
#include <vector>

namespace warren {

// Registers the game with the desktop: it appears among the installed programs, and links into the game start it.
namespace DesktopEntry {

// Sets the command that starts the game: this program with these arguments. Writes the entry only if it has changed.
void Register(const std::vector<std::string>& arguments);

// The value that the entry's command has for an option, such as "--server"; empty if there is none.
std::string ValueOf(const std::string& option);

// The text of an entry that starts `program` with `arguments`.
std::string TextFor(const std::filesystem::path& program, const std::vector<std::string>& arguments);

} // namespace DesktopEntry

} // namespace warren
