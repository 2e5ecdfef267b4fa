#pragma once

#include "backend/records/Inventory.h"
#include "engine/RecordFwd.h"

#include <cstdint>
#include <vector>

namespace warren {

// A player level that the player has reached by winning, and its reward.
struct LevelUpInfo {
    int32_t levelReached = 0;
    std::vector<InventoryRewards::Reward> rewards;
};

template<> Record<LevelUpInfo> Describe();

} // namespace warren
