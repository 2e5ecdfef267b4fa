#pragma once

#include "backend/records/Notification.h"
#include "server/Call.h"

#include <string>
#include <vector>

namespace warren::Notifications {

// Notifies a player, unless the player has switched off this type. Sets the time. Does nothing if there is an equal
// notification that the player hasn't seen yet.
void Tell(const Call& call, const std::string& userId, Notification notification, bool alsoByEmail = true);

// Notifies all players, except for those who still have an unseen notification of this type. Doesn't send e-mails,
// because an administrator would have to forward each of them by hand.
void TellEverybody(const Call& call, Notification notification);

// Notifies the caller's followers. Each follower is notified only once of the same level or item.
void TellFollowers(const Call& call, Notification notification);

// Marks the caller's notifications of this type as seen, which removes their badge.
void MarkSeen(const Call& call, NotificationType type);

} // namespace warren::Notifications
