#pragma once

#include "core/DateTimeExtensions.h"
#include "engine/EnumNames.h"
#include "engine/OrderedMap.h"
#include "level/TileObject.h"

#include <cstdint>
#include <set>
#include <string>

namespace warren {

enum class EndResult : int32_t { None, Win, Lose, Restart, Skip, UseHint, Quit };

inline constexpr EnumName EndResultNames[] = {
    {"None", 0}, {"Win", 1}, {"Lose", 2}, {"Restart", 3}, {"Skip", 4}, {"UseHint", 5}, {"Quit", 6},
};
template<> inline constexpr std::span<const EnumName> NamesOf<EndResult> = EndResultNames;

// The result of one round.
struct RoundResult {
    std::string sessionId;
    int32_t attempt = 0; // number of the attempt within the session
    EndResult endResult = EndResult::None;
    float time = 0;         // play time, in seconds
    float fixedTime = 0;    // sum of all simulation steps, in seconds
    float realDuration = 0; // wall-clock time, in milliseconds
    bool hintUsed = false;
    bool slowTimeUsed = false;
    int32_t distance = 0;
    DateTime startedAt; // when the clock of the round was last started
    DateTime endedAt;
    OrderedMap<int32_t> itemClaimedCountByItemClass;
    OrderedMap<std::set<std::string>> collidedTileObjectIdByEntityName;
    std::set<std::string> slidOnGroundIds;
    TileObjectPtr destroyer; // what destroyed the player's rabbit; null if nothing did
};

} // namespace warren
