#pragma once

#include "backend/RequestFailureInfo.h"
#include "engine/Task.h"

#include <optional>
#include <string>

namespace warren {

struct Level;

// Opens levels in the builder. Implemented by the module with the builder, so that other modules needn't know the
// builder.
class BuilderNavigator {
public:
    virtual ~BuilderNavigator() = default;

    // Creates a new level and opens it. Returns false if that fails; then the player has been told why.
    virtual Task<bool> CreateLevel() = 0;
    // Opens the level that the player built last, or a new one if there is none.
    virtual Task<std::optional<RequestFailureInfo>> ResumeBuildLevel() = 0;

    // Opens one of the player's levels, or one that the player administers: to build it, or to try it out. Returns
    // false if that fails; then the player has been told why.
    virtual Task<bool> BuildLevel(std::string levelId) = 0;
    virtual Task<bool> TryLevel(std::string levelId) = 0;
    // Opens a level that isn't on the backend. It may use all objects, even those that players have to buy.
    virtual void BuildLevel(const Level& level) = 0;
    // The level that is being built or tried out; empty or null if there is none.
    virtual std::string VisitedLevelId() const = 0;
    virtual const Level* VisitedLevel() const = 0;
    // Shows how other players have played the level.
    virtual Task<bool> WatchLevel(std::string levelId) = 0;

    // Opens a level that is stored on this device, by the name of its file. "local" means the last one, or a new level
    // if there is none.
    virtual Task<std::optional<RequestFailureInfo>> BuildLocalLevel(std::string name) = 0;
};

} // namespace warren
