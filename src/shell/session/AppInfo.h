#pragma once

#include "engine/RecordFwd.h"

#include <string>

namespace warren {

// Which versions of the game have kept files for the backend that is in use.
struct AppInfo {
    std::string appVersion;
    std::string lastAppVersion; // of the start before; the same at the first one
    std::string firstAppVersion;

    bool IsUpdated() const { return lastAppVersion != appVersion; }

    // Once a start: from then on this version is the last one.
    static AppInfo Load();
};

template<> Record<AppInfo> Describe();

} // namespace warren
