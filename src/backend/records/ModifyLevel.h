#pragma once

#include "engine/Json.h"
#include "engine/RecordFwd.h"
#include "level/Level.h"

#include <cstdint>

namespace warren {

struct ModifyLevelRequest {
    JsonText level; // only what changes
};

struct UpdateLevelResponse {
    Level level; // as it is now
    int32_t publishedLevelsCount = 0;
};

template<> Record<ModifyLevelRequest> Describe();
template<> Record<UpdateLevelResponse> Describe();

} // namespace warren
