/*
 * Maps a reached player level and its list of rewards to a record.
 */
#include "backend/records/LevelUpInfo.h"

#include "engine/Record.h"

namespace warren {

template<> Record<LevelUpInfo> Describe() {
    return {
        {"levelReached", &LevelUpInfo::levelReached},
        {"rewards", &LevelUpInfo::rewards},
    };
}

} // namespace warren
