#include "backend/LevelFileManager.h"

#include "backend/FileManager.h"
#include "core/Logger.h"
#include "engine/DataFolder.h"
#include "engine/Files.h"
#include "engine/Resources.h"

namespace warren::LevelFileManager {

namespace {

std::filesystem::path LevelsFolderPath() {
    return DataFolder::Path() / "levels";
}

std::filesystem::path LastLoadedFilePathFileName() {
    return DataFolder::Path() / "last_loaded_level";
}

// Remembers the file that was used last. Stores a path relative to the data folder if possible, because that folder may
// be moved or copied.
void Note(const std::filesystem::path& file) {
    const std::filesystem::path name = file.lexically_relative(DataFolder::Path());
    const bool isBelow = !name.empty() && *name.begin() != "..";
    FileManager::SaveToFile((isBelow ? name : file).string(), LastLoadedFilePathFileName());
}

} // namespace

std::optional<std::filesystem::path> LevelFileName(std::string_view levelId) {
    return Files::PathInside(LevelsFolderPath(), levelId);
}

bool Save(const Level& level, const std::filesystem::path& file) {
    if (!FileManager::SaveObjectToEncryptedFile(level, file, Encryption::LevelKey()))
        return false;
    Logger::Info("LevelFileManager", "Saved level to " + file.string());
    Note(file);
    return true;
}

std::optional<Level> Load(const std::filesystem::path& file) {
    std::optional<Level> level = FileManager::LoadObjectFromEncryptedFile<Level>(file, Encryption::LevelKey());
    if (level)
        Note(file);
    return level;
}

std::optional<Level> LoadResource(std::string_view resourceName) {
    const auto file = Resources::PathOf(resourceName);
    return file ? FileManager::LoadObjectFromEncryptedFile<Level>(*file, Encryption::LevelKey()) : std::nullopt;
}

std::optional<std::filesystem::path> LastLevelFile() {
    const Result<std::string> note = FileManager::LoadFile(LastLoadedFilePathFileName());
    if (!note)
        return std::nullopt;
    std::error_code ignored;
    const std::filesystem::path noted = *note;
    // Older versions stored the full path, so looks for the file name in today's levels folder first.
    const std::filesystem::path moved = LevelsFolderPath() / noted.filename();
    for (const std::filesystem::path& file : {moved, DataFolder::Path() / noted}) {
        if (std::filesystem::is_regular_file(file, ignored))
            return file;
    }
    return std::nullopt;
}

} // namespace warren::LevelFileManager
