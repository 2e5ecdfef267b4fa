#pragma once

#include "engine/Result.h"
#include "level/LevelContent.h"
#include "level/TileObjectKind.h"

#include <functional>
#include <optional>
#include <string>
#include <string_view>

namespace warren {

// Levels come from strangers. What the game's own builder writes passes unchanged.
struct LevelMending {
    // Why the level can't be played at all.
    std::optional<Failure> failure;
    // What had to be changed, for the log; empty for a sound level.
    std::string changes;
};

// What an object of that name is. The game asks its catalogue; others, on whatever thread, have their own.
using FindKind = std::function<std::optional<TileObjectKind>(std::string_view name)>;

// Why no level can have this size.
std::optional<Failure> CheckGridSize(Coordinate size);

LevelMending MendLevel(LevelContent& content, const FindKind& findKind);

// The theme itself, or Forest for one from a later version: what is played always has a look.
Theme MendTheme(Theme theme);

} // namespace warren
