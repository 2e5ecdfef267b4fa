#pragma once

#include <cstdint>
#include <set>

namespace warren {

enum class LocalNotificationType : int32_t { QuestComplete = 1 };

// Badges that the program raises itself; the backend knows nothing of them.
namespace LocalNotificationsManager {

inline std::set<LocalNotificationType> enabledTypes;

inline void SetNotificationTypeEnabled(LocalNotificationType type, bool isEnabled) {
    if (isEnabled)
        enabledTypes.insert(type);
    else
        enabledTypes.erase(type);
}

inline bool ShouldEnableNotificationBadge(LocalNotificationType type) {
    return enabledTypes.contains(type);
}

} // namespace LocalNotificationsManager

} // namespace warren
