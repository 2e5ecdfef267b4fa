#pragma once

#include "backend/records/Encounter.h"
#include "backend/records/UserLevelData.h"
#include "engine/RecordFwd.h"
#include "level/Level.h"
#include "level/UserLevelReplay.h"

#include <optional>

namespace warren {

// A level, ready to be played.
struct PlayLevelResponse {
    Level level;
    std::optional<UserLevelData> userLevelData;
    std::optional<UserLevelReplay> userLevelReplay; // is played back at once, before the player may move
    std::optional<Encounter> encounter;             // comes before the level
};

template<> Record<PlayLevelResponse> Describe();

} // namespace warren
