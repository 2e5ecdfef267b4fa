/*
 * Loads the stored versions, moves them on for the current start and saves them immediately.
 */
#include "shell/session/AppInfo.h"

#include "backend/AppVersion.h"
#include "backend/FileManager.h"
#include "backend/ServerContext.h"
#include "core/Logger.h"
#include "core/StringExtensions.h"
#include "engine/Record.h"

namespace warren {

AppInfo AppInfo::Load() {
    const std::filesystem::path file = ServerContext::Instance().FileOf("app_info");
    const auto stored = FileManager::LoadObjectFromEncryptedFile<AppInfo>(file);
    Logger::Info("App", stored ? "Loaded app info from " + StringExtensions::ShortenPersistentDataPath(file.string())
                               : "Creating new app info");
    AppInfo info = stored.value_or(AppInfo());
    // Must come before the next line overwrites the stored version. If "1.2" is stored and "1.3"
    // runs, this becomes "1.2" and IsUpdated() is true; without a stored version both are "1.3"
    // and it is false.
    info.lastAppVersion = info.appVersion.empty() ? AppVersion() : info.appVersion;
    info.appVersion = AppVersion();
    // Filled only while empty, so later updates keep the first version.
    if (info.firstAppVersion.empty())
        info.firstAppVersion = info.appVersion;
    FileManager::SaveObjectToEncryptedFile(info, file);
    return info;
}

template<> Record<AppInfo> Describe() {
    return {
        {"appVersion", &AppInfo::appVersion},
        {"lastAppVersion", &AppInfo::lastAppVersion},
        {"firstAppVersion", &AppInfo::firstAppVersion},
    };
}

} // namespace warren
