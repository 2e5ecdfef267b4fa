#pragma once

#include <cstdint>
#include <set>

namespace warren {

enum class LocalNotificationType : int32_t { QuestComplete = 1 };

// Notification badges that the game sets itself, without the backend.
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
