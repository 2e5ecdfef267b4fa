#pragma once

#include "backend/Env.h"

namespace warren {

// What phones and their stores offer to games, and a desktop doesn't. Here the log says what would happen.
namespace PlatformServices {

// Which advertisement has brought the player here.
void InitializeAttribution(Env::Type environment);

// Messages that arrive while the game isn't running.
void RegisterForPushNotifications();

// Asks the player what he thinks of the game, at most every three days.
void DisplayRateApp();

} // namespace PlatformServices

} // namespace warren
