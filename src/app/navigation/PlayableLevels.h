#pragma once

#include "backend/RequestResult.h"
#include "backend/records/PlayLevel.h"
#include "engine/Task.h"

#include <string>

namespace warren {

class App;

// Levels come from strangers, and not each of them can be played.
namespace PlayableLevels {

// Empty for one that can.
std::string FaultOf(const Level& level);

// An answer has come, and another attempt would bring the same: it is no trouble with the network.
RequestFailureInfo DamagedLevel();

// The next one of the community. What can't be played is passed over, for this time and all others.
Task<RequestResult<CommunityPlayLevelResponse>> FetchNext(App& app, std::string filter);

} // namespace PlayableLevels

} // namespace warren
