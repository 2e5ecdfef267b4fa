#pragma once

#include "backend/RequestResult.h"
#include "backend/records/Login.h"
#include "engine/Task.h"

namespace warren {

class App;

// Logs in with the login that is stored on this device. If that fails, tells the player, who then continues as a guest.
Task<RequestResult<ZBPLoginResponse>> LogInAtStart(App& app);

} // namespace warren
