#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <system_error>

namespace warren {

// File access without exceptions: functions return an error code, which is set if the file system reported an error.
namespace Files {

// Leaves `content` unchanged on failure. If the file is missing, returns std::errc::no_such_file_or_directory.
[[nodiscard]] std::error_code Read(const std::filesystem::path& file, std::string& content);

// Replaces the file atomically: after any failure, even a power cut, it holds either all of the old content or all of
// the new. Success means that the new content is on the disk. Creates missing folders; new files and folders are
// readable by the user only. A crash may leave a hidden file named .unsaved-* in the same folder.
[[nodiscard]] std::error_code Write(const std::filesystem::path& file, std::string_view content);

// Whether the disk or the user's disk quota is full.
bool IsDiskFull(std::error_code error);

// Writes without waiting for the disk, so it is fast. The file survives a crash of the program, but not a power cut.
[[nodiscard]] std::error_code Note(const std::filesystem::path& file, std::string_view content);

// An unused file name next to `file`, with the fault appended: "level.json.damaged", then "level.json.damaged-2".
std::filesystem::path FreeNameBeside(const std::filesystem::path& file, std::string_view fault);

// Renames a damaged file, so that a new one can be written and the old one can still be recovered.
[[nodiscard]] std::error_code SetAside(const std::filesystem::path& file, std::filesystem::path& newName);

// The path of an untrusted name such as "themes/snow.json" inside the folder. Empty if the name could lead out of the
// folder on any system, or to a hidden file.
std::optional<std::filesystem::path> PathInside(const std::filesystem::path& folder, std::string_view name);

} // namespace Files

} // namespace warren
