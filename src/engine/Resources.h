#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <system_error>
#include <vector>

namespace warren {

// The read-only content that ships with the program, by names like "themes/snow.json". Any name may be asked for: it
// never leads out of the content.
namespace Resources {

// `content` beside the program; in a development build that of the source tree, completed by what the build baked.
std::filesystem::path Folder();

// For tests and tools: another folder from now on; an empty path returns to the program's own.
void Override(std::filesystem::path folder);

// For libraries that open files themselves; none for a name that can't be one of ours. The file may be missing.
std::optional<std::filesystem::path> PathOf(std::string_view name);

// The names of the files with that ending in one folder of the content, in alphabetical order.
std::vector<std::string> List(std::string_view folder, std::string_view ending);

// Leaves `content` alone when it fails. A name without a path is std::errc::invalid_argument.
[[nodiscard]] std::error_code Read(std::string_view name, std::string& content);

} // namespace Resources

} // namespace warren
