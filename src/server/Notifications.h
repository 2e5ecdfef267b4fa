#pragma once

#include "backend/records/Notification.h"
#include "server/Call.h"

#include <string>

namespace warren::Notifications {

// Tells a player, unless he has switched that kind off. The time is set here. The same news about the same player, not
// yet seen, is told once.
void Tell(const Call& call, const std::string& userId, Notification notification);

// Tells those who follow the asking player.
void TellFollowers(const Call& call, Notification notification);

// Takes away the badge.
void MarkSeen(const Call& call, NotificationType type);

} // namespace warren::Notifications
