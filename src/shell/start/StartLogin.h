#pragma once

#include "backend/RequestResult.h"
#include "backend/records/Login.h"
#include "engine/Task.h"

namespace warren {

class App;

// Logs in the player that this device knows, and says so if that doesn't work. Then the player continues as a guest.
Task<RequestResult<ZBPLoginResponse>> LogInAtStart(App& app);

} // namespace warren
