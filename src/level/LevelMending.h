#pragma once

#include "engine/Result.h"
#include "level/LevelContent.h"

#include <optional>
#include <string>

namespace warren {

// Levels come from strangers. What the game's own builder writes passes unchanged.
struct LevelMending {
    // Why the level can't be played at all.
    std::optional<Failure> failure;
    // What had to be changed, for the log; empty for a sound level.
    std::string changes;
};

LevelMending MendLevel(LevelContent& content);

// The theme itself, or Forest for one from a later version: what is played always has a look.
Theme MendTheme(Theme theme);

} // namespace warren
