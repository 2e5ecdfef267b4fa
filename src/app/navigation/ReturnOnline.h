#pragma once

#include "engine/Routine.h"

namespace warren {

class App;

// For a game that has begun without its backend: once there is one, it begins anew. Whoever has the menu open may be
// reading or writing there: he is logged in behind it, and the rest waits until he has closed it.
Routine ReturnOnline(App& app);

} // namespace warren
