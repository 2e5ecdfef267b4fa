#pragma once

#include "engine/RecordFwd.h"

#include <cstdint>
#include <string>

// Requests and responses for gems and rewards in other players' levels.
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
