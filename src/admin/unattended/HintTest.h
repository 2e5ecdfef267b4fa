#pragma once

#include "level/Level.h"

#include <cstdint>
#include <string>
#include <vector>

namespace warren {

// Plays a hint to its end without a window, in the same way as for a player, and holds the result.
struct HintTest {
    std::string failure;                // empty if the hint wins with all gold
    int32_t gameplayTick = 0;           // the tick at which the hint ended
    std::vector<std::string> groundIds; // the ground that the rabbit has touched

    static HintTest Play(const Level& level, const UserLevelReplay& hint);
};

} // namespace warren
