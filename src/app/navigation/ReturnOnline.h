#pragma once

#include "engine/Routine.h"

namespace warren {

class App;

// Waits for the backend after the game has started without it, then restarts the game. If the menu is open, logs the
// player in, and restarts once the menu has been closed.
Routine ReturnOnline(App& app);

} // namespace warren
