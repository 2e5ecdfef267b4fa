#pragma once

#include "engine/RecordFwd.h"

#include <string>

namespace warren {

// The versions of the game that were used on this device. Stored separately for each backend.
struct AppInfo {
    std::string appVersion;
    std::string lastAppVersion; // of the previous start; at the first start the current version
    std::string firstAppVersion;

    bool IsUpdated() const { return lastAppVersion != appVersion; }

    // Call this once per start, because it stores the current version as the last one.
    static AppInfo Load();
};

template<> Record<AppInfo> Describe();

} // namespace warren
