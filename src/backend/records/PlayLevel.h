#pragma once

#include "backend/records/Encounter.h"
#include "backend/records/User.h"
#include "backend/records/UserLevelData.h"
#include "engine/OrderedMap.h"
#include "engine/RecordFwd.h"
#include "level/Level.h"
#include "level/UserLevelReplay.h"

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace warren {

// A level and everything that is needed to play it.
struct PlayLevelResponse {
    Level level;
    std::optional<UserLevelData> userLevelData;
    std::optional<UserLevelReplay> userLevelReplay; // played back before the player can move
    std::optional<Encounter> encounter;             // shown before the level
};

struct CommunityPlayLevelResponse : PlayLevelResponse {
    std::string filterUsed;
};

struct GetRecentlyPlayedResponse {
    std::vector<Level> levels;
    OrderedMap<ZiduzezoUser> userById; // the levels' authors
    OrderedMap<int32_t> goldFoundCountByLevelId;

    bool IsEmpty() const { return levels.empty(); }
};

template<> Record<PlayLevelResponse> Describe();
template<> Record<CommunityPlayLevelResponse> Describe();
template<> Record<GetRecentlyPlayedResponse> Describe();

} // namespace warren
