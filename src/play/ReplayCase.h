#pragma once

#include "engine/RecordFwd.h"
#include "level/LevelDrawing.h"
#include "level/Replay.h"

#include <string>

namespace warren {

// A file in tests/replays: a small level, the moves made in it, and the recorded result.
struct ReplayCase : LevelDrawing {
    std::string about;
    std::string moves;  // see MoveList.h
    std::string inputs; // see TimedMoves.h
    int32_t ticks = 0;  // how many ticks to play; 0 to play until the round ends, or nothing has moved for a while

    // Filled in when the case is recorded.
    EndResult endResult = EndResult::None;
    int32_t stateHash = 0; // hash of all entities at the end
    Replay replay;
};

template<> Record<ReplayCase> Describe();

} // namespace warren
