#pragma once

#include "backend/records/Inventory.h"
#include "engine/RecordFwd.h"

#include <cstdint>
#include <vector>

namespace warren {

// How far the player has come by winning levels, and the present that waits for him there.
struct LevelUpInfo {
    int32_t levelReached = 0;
    std::vector<InventoryRewards::Reward> rewards;
};

template<> Record<LevelUpInfo> Describe();

} // namespace warren
