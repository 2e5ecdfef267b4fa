#pragma once

#include "level/Level.h"

#include <cstdint>
#include <string>
#include <vector>

namespace warren {

// What became of a hint that was played to its end as a player sees it, guide and all, but without a window.
struct HintTest {
    std::string failure;                // empty when it won with all gold
    int32_t gameplayTick = 0;           // at the end
    std::vector<std::string> groundIds; // where the rabbit has been

    static HintTest Play(const Level& level, const UserLevelReplay& hint);
};

} // namespace warren
