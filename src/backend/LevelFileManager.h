#pragma once

#include "level/Level.h"

#include <filesystem>
#include <optional>
#include <string_view>

namespace warren {

// Levels that are kept on this device, and unknown to the backend: a file each, under the key of those that players
// build.
namespace LevelFileManager {

// None for an id that can't be the name of a file.
std::optional<std::filesystem::path> LevelFileName(std::string_view levelId);

// From now on it is the last one. The log says what went wrong.
bool Save(const Level& level, const std::filesystem::path& file);
std::optional<Level> Load(const std::filesystem::path& file);
// One that ships with the program: the encrypted text of a resource.
std::optional<Level> LoadResource(std::string_view resourceName);

// The one that was saved or loaded last, if it is still there.
std::optional<std::filesystem::path> LastLevelFile();

} // namespace LevelFileManager

} // namespace warren
