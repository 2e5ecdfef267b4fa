#pragma once

#include <cstdint>

namespace warren {

// How far a quest of the player has come. All that counts towards it shares one of these.
struct QuestProgress {
    int32_t completedAmount = 0;
    int32_t requiredAmount = 0;

    bool IsComplete() const { return completedAmount >= requiredAmount; }
};

} // namespace warren
