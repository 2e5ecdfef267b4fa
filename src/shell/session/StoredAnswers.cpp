/*
 * Fills the shared response cache at the start and writes it back later. Load puts the bundled
 * responses in first, because later entries replace earlier ones.
 */
#include "shell/session/StoredAnswers.h"

#include "backend/HttpCache.h"
#include "backend/records/User.h"
#include "core/Logger.h"
#include "shell/session/AppInfo.h"

namespace warren::StoredAnswers {

void Load() {
    HttpCache& responses = HttpCache::Instance();
    if (const auto shipped = HttpCache::LoadBundledCache("data/http_cache"))
        responses.OverwriteEntriesWithCache(*shipped);
    if (AppInfo::Load().IsUpdated()) {
        // Replaces what the previous version saved, so that the next start doesn't load it.
        Logger::Info("App", "Detected a new app version, saving bundled cache as default.");
        (void)HttpCache::SaveAsDefaultCache();
    } else if (const auto saved = HttpCache::LoadDefaultCache()) {
        responses.OverwriteEntriesWithCache(*saved);
    }
}

void Save() {
    if (User::IsLoggedIn())
        (void)HttpCache::SaveAsDefaultCache();
}

} // namespace warren::StoredAnswers
