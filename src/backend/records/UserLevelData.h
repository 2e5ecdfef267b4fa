#pragma once

#include "backend/records/Inventory.h"
#include "engine/RecordFwd.h"
#include "level/Price.h"

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace warren {

// The player's record of one level. Points in time are ISO 8601, durations in milliseconds.
struct UserLevelData {
    std::string id; // id of this record, not of the level
    std::string wonAt;
    std::string hintUsedAt;
    std::string slowTimeUsedAt;
    std::string skippedAt;
    int32_t goldFoundMask = 0; // one bit for each gold piece
    int32_t gemFoundMask = 0;
    int32_t plays = 0;
    std::optional<int32_t> playsUntilWin;
    int32_t timePlayed = 0;
    std::optional<int32_t> timePlayedUntilWin;
    std::optional<int32_t> bestTime;
    int32_t rating = 0;                // -1, 0 or 1
    std::optional<int32_t> builderTip; // amount that the player has tipped the level's builder
    std::optional<CurrencyType> builderTipCurrencyType;

    // Whether the level is won or skipped, so that the campaign continues with the next one.
    bool IsDone() const { return !wonAt.empty() || !skippedAt.empty(); }
};

struct UpdateUserLevelDataResponse {
    int32_t goldRemaining = 0;
    int32_t gemsRemaining = 0;
    int32_t goldLater = 0; // found gold above today's limit, which the player gets from tomorrow on
    std::vector<InventoryRewards::Reward> rewards;
};

template<> Record<UserLevelData> Describe();
template<> Record<UpdateUserLevelDataResponse> Describe();

} // namespace warren
