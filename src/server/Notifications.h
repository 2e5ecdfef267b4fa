#pragma once

#include "backend/records/Notification.h"
#include "server/Call.h"

#include <string>
#include <vector>

namespace warren::Notifications {

// Tells a player, unless he has switched that kind off. The time is set here. The same news about the same player, not
// yet seen, is told once.
void Tell(const Call& call, const std::string& userId, Notification notification, bool alsoByLetter = true);

// Once, until he looks. Without letters: nobody could pass on so many.
void TellEverybody(const Call& call, Notification notification);

// Tells those who follow the asking player, once of each level or item that he offers.
void TellFollowers(const Call& call, Notification notification);

// Takes away the badge.
void MarkSeen(const Call& call, NotificationType type);

} // namespace warren::Notifications
