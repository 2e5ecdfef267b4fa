/*
 * Moves files from the shared places into the current player's folder. The owner is read from the
 * file itself, as the single member `userId`, and compared with User::Current(), so the current
 * user must be set before these functions run. Move makes the final decision for every file and
 * ignores errors, which leaves the old file where it is.
 */
#include "backend/accounts/FileMigration.h"

#include "backend/FileManager.h"
#include "backend/ServerContext.h"
#include "backend/records/User.h"
#include "engine/DataFolder.h"
#include "engine/Files.h"
#include "engine/Record.h"

#include <filesystem>
#include <optional>
#include <string>
#include <vector>

namespace warren {

namespace {

namespace fs = std::filesystem;

// Reads only the owner from a player's file.
struct Owned {
    std::string userId;
};

fs::path FolderOfEdits() {
    return DataFolder::Path() / "unsaved_levels";
}

// Edits of local levels aren't moved, because they belong to the device and not to a player.
bool IsLocalLevel(std::string_view levelId) {
    return levelId.starts_with("local.");
}

Result<Owned> ReadEdits(const fs::path& file) {
    const Result<std::string> text = FileManager::LoadFile(file);
    return text ? Encryption::DecryptToObject<Owned>(*text, Encryption::LevelKey()) : Failure{text.Error()};
}

bool BelongsToCurrentUser(const Result<Owned>& file) {
    return file && file->userId == User::Current().id;
}

// Does nothing without a destination. The check for an existing destination is needed because a
// rename can replace a file without an error.
void Move(const fs::path& file, const std::optional<fs::path>& to) {
    std::error_code ignored; // there may be no such file
    if (!to || fs::exists(*to, ignored) || !fs::exists(file, ignored))
        return;
    fs::create_directories(to->parent_path(), ignored);
    fs::rename(file, *to, ignored);
}

// Lists the whole folder before anything is moved, because it is unspecified whether a running
// directory_iterator notices changes. A missing folder gives an empty list.
std::vector<fs::path> FilesIn(const fs::path& folder) {
    std::vector<fs::path> files;
    std::error_code ignored;
    for (const auto& file : fs::directory_iterator(folder, ignored))
        files.push_back(file.path());
    return files;
}

} // namespace

template<> Record<Owned> Describe() {
    return {{"userId", &Owned::userId}};
}

void FileMigration::MovePlayerFiles() {
    const ServerContext& server = ServerContext::Instance();
    // Moved without a check, because this file doesn't name its player.
    Move(server.FileOf("open_requests"), User::FileOf("open_requests"));
    // A file that can't be read counts as belonging to someone else and stays. The name changes
    // too: `unsent_settings` becomes `settings`.
    if (BelongsToCurrentUser(FileManager::LoadObjectFromFile<Owned>(server.FileOf("unsent_settings"))))
        Move(server.FileOf("unsent_settings"), User::FileOf("settings"));
    for (const fs::path& play : FilesIn(server.FileOf("unsent"))) {
        if (const auto folder = User::FileOf("unsent");
            folder && BelongsToCurrentUser(FileManager::LoadObjectFromFile<Owned>(play)))
            Move(play, *folder / play.filename());
    }
    for (const fs::path& edits : FilesIn(FolderOfEdits())) {
        const std::string levelId = edits.filename().string();
        if (!IsLocalLevel(levelId) && BelongsToCurrentUser(ReadEdits(edits)))
            Move(edits, User::FileOf("edits/" + levelId));
    }
}

void FileMigration::TakeUpEdits(std::string_view levelId) {
    const auto edits = Files::PathInside(FolderOfEdits(), levelId);
    if (!edits || IsLocalLevel(levelId))
        return;
    // Edits that can't be read stay, because an unknown owner isn't the same as none. Edits that
    // name a player are left to MovePlayerFiles, which runs when that player logs in.
    if (const auto owned = ReadEdits(*edits); owned && owned->userId.empty())
        Move(*edits, User::FileOf("edits/" + std::string(levelId)));
}

} // namespace warren
