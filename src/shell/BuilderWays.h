#pragma once

#include "backend/RequestFailureInfo.h"
#include "engine/Task.h"

#include <optional>

namespace warren {

// The ways into the builder. The room that has it provides them; others lead there without knowing it.
class BuilderWays {
public:
    virtual ~BuilderWays() = default;

    // To a new level. False when there is none: then the player has been told why.
    virtual Task<bool> CreateLevel() = 0;
    // To the level that the player built last.
    virtual Task<std::optional<RequestFailureInfo>> ResumeBuildLevel() = 0;
};

} // namespace warren
