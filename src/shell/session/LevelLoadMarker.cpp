#include "shell/session/LevelLoadMarker.h"

#include "backend/FileManager.h"
#include "backend/social/RemoteBugReportManager.h"
#include "core/Logger.h"
#include "engine/DataFolder.h"

#include <fstream>

namespace warren::LevelLoadMarker {

namespace {

std::filesystem::path Path() {
    return DataFolder::Path() / "level_load";
}

} // namespace

void Set(const std::string& levelId) {
    std::ofstream(Path()) << levelId; // outlives the program; need not outlive a loss of power
}

void Remove() {
    std::error_code ignored;
    std::filesystem::remove(Path(), ignored);
}

Task<bool> Report(RemoteBugReportManager& reports) {
    std::error_code ignored;
    if (!std::filesystem::exists(Path(), ignored))
        co_return false;
    Logger::Info("LevelLoadMarker", "Found level_load file, reporting crash");
    const Result<std::string> levelId = FileManager::LoadFile(Path());
    Remove();
    if (levelId && !levelId->empty())
        (void)co_await reports.ReportLevelCrash(*levelId);
    co_return true;
}

} // namespace warren::LevelLoadMarker
