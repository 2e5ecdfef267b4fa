#pragma once

#include "level/Level.h"

#include <filesystem>
#include <optional>
#include <string_view>

namespace warren {

// Levels that are stored only on this device. Each is a file, encrypted with the key for players' levels.
namespace LevelFileManager {

// Empty if the id can't be used as a file name.
std::optional<std::filesystem::path> LevelFileName(std::string_view levelId);

// Save() and Load() also remember the file for LastLevelFile(). They log errors.
bool Save(const Level& level, const std::filesystem::path& file);
std::optional<Level> Load(const std::filesystem::path& file);
// Loads an encrypted level that ships with the program.
std::optional<Level> LoadResource(std::string_view resourceName);

// The file that was saved or loaded last. Empty if it doesn't exist any more.
std::optional<std::filesystem::path> LastLevelFile();

} // namespace LevelFileManager

} // namespace warren
