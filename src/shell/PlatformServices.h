#pragma once

#include "backend/Env.h"

namespace warren {

// Services that phones and their app stores offer to games. A desktop has none, so these only write to the log.
namespace PlatformServices {

// Finds out which advertisement has led the player to the game.
void InitializeAttribution(Env::Type environment);

// Lets the player get messages while the game isn't running.
void RegisterForPushNotifications();

// Asks the player to rate the game, at most every three days.
void DisplayRateApp();

} // namespace PlatformServices

} // namespace warren
