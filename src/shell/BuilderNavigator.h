#pragma once

#include "backend/RequestFailureInfo.h"
#include "engine/Task.h"

#include <optional>
#include <string>

namespace warren {

struct Level;

// The ways into the builder. The room that has it provides them; others lead there without knowing it.
class BuilderNavigator {
public:
    virtual ~BuilderNavigator() = default;

    // To a new level. False when there is none: then the player has been told why.
    virtual Task<bool> CreateLevel() = 0;
    // To the level that the player built last; without one, to a new level.
    virtual Task<std::optional<RequestFailureInfo>> ResumeBuildLevel() = 0;

    // To one of the player's levels, or of those that he looks after: to build it, or to try it out. False when he has
    // been told why not.
    virtual Task<bool> BuildLevel(std::string levelId) = 0;
    virtual Task<bool> TryLevel(std::string levelId) = 0;
    // To one that the backend doesn't have. It can be made of everything, also of what players have to buy.
    virtual void BuildLevel(const Level& level) = 0;
    // Of the level that is built or tried now; empty elsewhere.
    virtual std::string VisitedLevelId() const = 0;
    virtual const Level* VisitedLevel() const = 0;
    // To see how others have played it.
    virtual Task<bool> WatchLevel(std::string levelId) = 0;

    // To one that is kept on this device, by the name of its file. "local" is that of before; without one, a new level.
    virtual Task<std::optional<RequestFailureInfo>> BuildLocalLevel(std::string name) = 0;
};

} // namespace warren
