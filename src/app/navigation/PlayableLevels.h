#pragma once

#include "backend/RequestResult.h"
#include "backend/records/PlayLevel.h"
#include "engine/Task.h"

#include <string>

namespace warren {

class App;

// Finds levels that can't be played. Players have built them, and some are damaged.
namespace PlayableLevels {

// Why the level can't be played; empty if it can.
std::string FaultOf(const Level& level);

// The failure for a damaged level. It counts as a refusal by the backend, so that the request isn't repeated.
RequestFailureInfo DamagedLevel();

// Fetches the next level of another player. Marks unplayable levels as skipped, so that they don't return soon.
Task<RequestResult<CommunityPlayLevelResponse>> FetchNext(App& app, std::string filter);

} // namespace PlayableLevels

} // namespace warren
