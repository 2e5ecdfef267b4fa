#include "backend/LevelFileManager.h"

#include "backend/FileManager.h"
#include "core/Logger.h"
#include "engine/DataFolder.h"
#include "engine/Files.h"

namespace warren::LevelFileManager {

namespace {

std::filesystem::path NoteOfLast() {
    return DataFolder::Path() / "last_loaded_level";
}

} // namespace

std::optional<std::filesystem::path> LevelFileName(std::string_view levelId) {
    return Files::Below(DataFolder::Path() / "levels", levelId);
}

bool Save(const Level& level, const std::filesystem::path& file) {
    if (!FileManager::SaveObjectToEncryptedFile(level, file, Encryption::LevelKey()))
        return false;
    Logger::Info("LevelFileManager", "Saved level to " + file.string());
    FileManager::SaveToFile(file.string(), NoteOfLast());
    return true;
}

std::optional<Level> Load(const std::filesystem::path& file) {
    std::optional<Level> level = FileManager::LoadObjectFromEncryptedFile<Level>(file, Encryption::LevelKey());
    if (level)
        FileManager::SaveToFile(file.string(), NoteOfLast());
    return level;
}

std::optional<std::filesystem::path> LastLevelFile() {
    const Result<std::string> note = FileManager::LoadFile(NoteOfLast());
    std::error_code none;
    return note && std::filesystem::exists(*note, none) ? std::optional<std::filesystem::path>(*note) : std::nullopt;
}

} // namespace warren::LevelFileManager
