#pragma once

#include "engine/RecordFwd.h"

#include <cstdint>
#include <string>

// What is sent and answered for what lies in the levels of other players.
namespace warren {

struct LevelDropRequest {
    std::string userLevelDataId;
};

struct ClaimLevelDropGemResponse {
    int32_t gemsRemaining = 0;
};

template<> Record<LevelDropRequest> Describe();
template<> Record<ClaimLevelDropGemResponse> Describe();

} // namespace warren
