/*
 * Keeps the id of a level in one encrypted file whose mere presence is the signal. Set writes the
 * file and Remove deletes it. Report, run at a later start, treats a file that is still there as
 * the trace of a crash, and sends the id that it contains.
 */
#include "shell/session/LevelLoadMarker.h"

#include "backend/FileManager.h"
#include "backend/ServerContext.h"
#include "backend/records/UserAppSession.h"
#include "backend/social/RemoteBugReportManager.h"
#include "core/Logger.h"
#include "engine/Files.h"

#include <filesystem>

namespace warren::LevelLoadMarker {

namespace {

std::filesystem::path LevelLoadFilePath() {
    return ServerContext::Instance().FileOf("level_load");
}

} // namespace

void Set(const std::string& levelId) {
    (void)Files::Note(LevelLoadFilePath(),
                      Encryption::EncryptObject(levelId)); // if this fails, a crash just isn't reported
}

void Remove() {
    std::error_code ignored;
    std::filesystem::remove(LevelLoadFilePath(), ignored);
}

bool IsThere() {
    std::error_code ignored;
    return std::filesystem::exists(LevelLoadFilePath(), ignored);
}

Task<bool> Report(RemoteBugReportManager& reports) {
    if (!IsThere())
        co_return false;
    Logger::Info("LevelLoadMarker", "Found level_load file, reporting crash");
    const auto levelId = FileManager::LoadObjectFromEncryptedFile<std::string>(LevelLoadFilePath());
    // The id has been read by now. Removing the file before the request is awaited means that a
    // crash is reported once at most, and that a marker set in the meantime isn't deleted.
    Remove();
    if (levelId)
        (void)co_await reports.ReportLevelCrash(*levelId);
    else
        UserAppSession::AddErrorEvent("LEVEL_LOAD_FILE", {{"error", "it can't be read"}});
    co_return true;
}

} // namespace warren::LevelLoadMarker
