#pragma once

#include "backend/RequestResult.h"
#include "backend/records/Login.h"
#include "engine/Task.h"

namespace warren {

class App;

// Logs the player in as whom this device knows, and tells him when he isn't who he was.
Task<RequestResult<ZBPLoginResponse>> LogInAtStart(App& app);

} // namespace warren
