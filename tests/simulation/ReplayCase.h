#pragma once

#include "engine/Json.h"
#include "engine/OrderedMap.h"
#include "engine/RecordFwd.h"
#include "level/LevelContent.h"
#include "level/Replay.h"

#include <memory>
#include <string>
#include <vector>

namespace warren {

class LevelDefinition;

// A file of tests/replays: a small level, the moves made in it, and what came of them when it was recorded.
struct ReplayCase {
    std::string about;
    std::vector<std::string> rows; // see LevelDrawing.h
    OrderedMap<std::string> legend;
    OrderedMap<JsonText> objects; // by id: what is special about an object, as in a stored level
    OrderedMap<LinkedGroundGroup> linkedGroundGroupById;
    Theme theme = Theme::Forest;
    std::string moves; // see MoveList.h
    int32_t ticks = 0; // 0: until the round ends or everything has been at rest for a while

    // Written by recording.
    EndResult endResult = EndResult::None;
    int32_t stateHash = 0; // of the whole level at the end
    Replay replay;

    std::shared_ptr<LevelDefinition> MakeLevel() const;
};

template<> Record<ReplayCase> Describe();

} // namespace warren
