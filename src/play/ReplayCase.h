#pragma once

#include "engine/RecordFwd.h"
#include "level/LevelDrawing.h"
#include "level/Replay.h"

#include <string>

namespace warren {

// A file of tests/replays: a small level, the moves made in it, and what came of them when it was recorded.
struct ReplayCase : LevelDrawing {
    std::string about;
    std::string moves;  // see MoveList.h
    std::string inputs; // see TimedMoves.h
    int32_t ticks = 0;  // 0: until the round ends or everything has been at rest for a while

    // Written by recording.
    EndResult endResult = EndResult::None;
    int32_t stateHash = 0; // of the whole level at the end
    Replay replay;
};

template<> Record<ReplayCase> Describe();

} // namespace warren
