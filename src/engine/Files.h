#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <system_error>

namespace warren {

// An error code that is set says that the file system refused, and why; nothing here throws for that.
namespace Files {

// Leaves `content` alone when it fails; a missing file is std::errc::no_such_file_or_directory.
[[nodiscard]] std::error_code Read(const std::filesystem::path& file, std::string& content);

// Replaces the file as a whole: whatever fails, even the power, it holds all of the old content or all of the new.
// Success means that the new content is on the disk. Missing folders are made. New files and folders are private to
// the user. A crash may leave a hidden file named .unsaved-* beside it.
[[nodiscard]] std::error_code Write(const std::filesystem::path& file, std::string_view content);

// The disk is full, or what the player may use of it.
bool IsDiskFull(std::error_code error);

// Takes no time, as it doesn't wait for the disk: what is noted in a new file outlives the program, but not the power.
[[nodiscard]] std::error_code Note(const std::filesystem::path& file, std::string_view content);

// A name beside the file that nothing has yet, for whatever is wrong with it: "level.json.damaged".
std::filesystem::path FreeNameBeside(const std::filesystem::path& file, std::string_view fault);

// Renames a damaged file to a free name beside it, so that a new one can be written and the old one still be rescued.
[[nodiscard]] std::error_code SetAside(const std::filesystem::path& file, std::filesystem::path& newName);

// The path of a name that may come from a stranger ("themes/snow.json"); none for a name that could leave the folder
// on any system, or reach a hidden file.
std::optional<std::filesystem::path> PathInside(const std::filesystem::path& folder, std::string_view name);

} // namespace Files

} // namespace warren
