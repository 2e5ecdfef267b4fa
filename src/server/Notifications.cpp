#include "server/Notifications.h"

#include "core/DateTimeExtensions.h"
#include "engine/RecordJson.h"
#include "server/EmailLinks.h"
#include "server/Players.h"

#include <chrono>

namespace warren::Notifications {

namespace {

bool IsSwitchedOn(const Player& player, NotificationType type) {
    const std::string key = std::to_string(static_cast<int32_t>(type));
    for (const OrderedMap<bool>* switches :
         {&player.data.notificationsEnabledByType, &player.appData.notificationsEnabledByType}) {
        const bool* isOn = switches->Find(key);
        if (isOn && !*isOn)
            return false;
    }
    return true;
}

void DeleteOldest(const Call& call, const std::string& userId, int64_t type) {
    constexpr int64_t MaxOfKind = 100; // notifications of the same type that are kept for each player
    call.data.Run("DELETE FROM notifications WHERE number IN (SELECT number FROM notifications "
                  "WHERE user = ? AND type = ? ORDER BY number DESC LIMIT -1 OFFSET ?)",
                  userId, type, MaxOfKind);
}

} // namespace

void Tell(const Call& call, const std::string& userId, Notification notification, bool alsoByEmail) {
    const Player player = Players::Load(call, userId);
    if (!IsSwitchedOn(player, notification.type))
        return;
    const auto type = static_cast<int64_t>(notification.type);
    const std::string about = ToJson(notification.clientData);
    if (call.data
            .Select("SELECT 1 FROM notifications WHERE user = ? AND type = ? AND +targetUser IS ? AND isSeen = 0 "
                    "AND json ->> 'clientData' = ?",
                    userId, type, notification.targetUser, about)
            .Next())
        return;
    notification.createdAt = DateTimeHelper::NowISO8601String();
    call.data.Run("INSERT INTO notifications (user, type, targetUser, json) VALUES (?, ?, ?, ?)", userId, type,
                  notification.targetUser, ToJson(notification));
    DeleteOldest(call, userId, type);
    if (alsoByEmail && IsSwitchedOn(player, NotificationType::Emails))
        EmailLinks::SendNews(call, player);
}

void TellEverybody(const Call& call, Notification notification) {
    constexpr int64_t BatchSize = 2000;
    notification.createdAt = DateTimeHelper::NowISO8601String();
    const auto findNext = [&](const std::string& last) {
        Rows next = call.data.Select(
            "SELECT max(id) FROM (SELECT id FROM users WHERE id > ifnull(?, '') ORDER BY id LIMIT ?)", last, BatchSize);
        return next.Next() ? next.Text(0) : std::string();
    };
    std::string last;
    for (std::string next = findNext(last); !next.empty(); next = findNext(last)) {
        call.data.Run("INSERT INTO notifications (user, type, json) SELECT id, ?1, ?2 FROM users "
                      "WHERE id > ifnull(?3, '') AND id <= ?4 "
                      "AND ifnull(data -> '$.notificationsEnabledByType' ->> CAST(?1 AS TEXT), 1) "
                      "AND ifnull(appData -> '$.notificationsEnabledByType' ->> CAST(?1 AS TEXT), 1) "
                      "AND NOT EXISTS (SELECT 1 FROM notifications WHERE user = id AND type = ?1 AND isSeen = 0)",
                      static_cast<int64_t>(notification.type), ToJson(notification), last, next);
        last = next;
        call.Yield();
    }
}

namespace {

void TellAll(const Call& call, const std::vector<std::string>& userIds, const Notification& notification) {
    constexpr size_t BatchSize = 50;
    constexpr size_t MaxEmails = 100; // few, because an administrator forwards them by hand
    for (size_t i = 0; i < userIds.size(); ++i) {
        if (i % BatchSize == BatchSize - 1)
            call.Yield();
        // Skips accounts that have been deleted during Yield().
        if (call.data.Select("SELECT 1 FROM users WHERE id = ?", userIds[i]).Next())
            Tell(call, userIds[i], notification, userIds.size() <= MaxEmails);
    }
}

} // namespace

void TellFollowers(const Call& call, Notification notification) {
    const Notification::ClientData& about = notification.clientData;
    const std::string& subject = about.level ? about.level->id : about.itemInfo->inventoryItemId;
    if (call.data
            .Select("SELECT 1 FROM notifications WHERE targetUser = ? AND type = ? AND subject = ?", call.userId,
                    static_cast<int64_t>(notification.type), subject)
            .Next())
        return;
    notification.targetUser = call.userId;
    std::vector<std::string> followers;
    {
        Rows rows = call.data.Select("SELECT follower FROM follows WHERE followed = ?", call.userId);
        while (rows.Next())
            followers.push_back(rows.Text(0));
    }
    TellAll(call, followers, notification);
}

void MarkSeen(const Call& call, NotificationType type) {
    call.data.Run("UPDATE notifications SET isSeen = 1 WHERE user = ? AND type = ? AND isSeen = 0", call.userId,
                  static_cast<int64_t>(type));
}

} // namespace warren::Notifications
