#include "shell/session/StoredAnswers.h"

#include "backend/AppVersion.h"
#include "backend/HttpCache.h"
#include "backend/records/User.h"
#include "core/Logger.h"
#include "engine/Preferences.h"

namespace warren::StoredAnswers {

void Load() {
    constexpr std::string_view VersionKey = "app_version";
    HttpCache& answers = HttpCache::Instance();
    if (const auto shipped = HttpCache::LoadBundledCache("data/http_cache"))
        answers.OverwriteEntriesWithCache(*shipped);
    Preferences preferences;
    if (preferences.GetString(VersionKey) != AppVersion()) {
        Logger::Info("App", "Detected a new app version, saving bundled cache as default.");
        (void)HttpCache::SaveAsDefaultCache();
        preferences.SetString(VersionKey, AppVersion());
    } else if (const auto saved = HttpCache::LoadDefaultCache()) {
        answers.OverwriteEntriesWithCache(*saved);
    }
}

void Save() {
    if (User::IsLoggedIn())
        (void)HttpCache::SaveAsDefaultCache();
}

} // namespace warren::StoredAnswers
