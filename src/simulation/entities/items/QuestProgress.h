#pragma once

#include <cstdint>

namespace warren {

// The progress of one of the player's quests. Shared by all entities that count towards the quest.
struct QuestProgress {
    int32_t completedAmount = 0;
    int32_t requiredAmount = 0;

    bool IsComplete() const { return completedAmount >= requiredAmount; }
};

} // namespace warren
