#pragma once

#include "engine/Result.h"
#include "level/LevelContent.h"
#include "level/TileObjectKind.h"

#include <functional>
#include <optional>
#include <string>
#include <string_view>

namespace warren {

// The result of checking an untrusted level. Levels from the game's own builder pass unchanged.
struct LevelMending {
    // Why the level can't be played; empty if it can.
    std::optional<Failure> failure;
    // What was repaired, for the log; empty if nothing was.
    std::string changes;
};

// Returns the kind of an object by its name. The game's catalogue isn't thread-safe, so other threads need a
// function with a catalogue of their own.
using FindKind = std::function<std::optional<TileObjectKind>(std::string_view name)>;

// Fails if the grid is empty or too large.
std::optional<Failure> CheckGridSize(Coordinate size);

LevelMending MendLevel(LevelContent& content, const FindKind& findKind);

// Replaces an unknown theme, such as one of a later version, by Forest, so that every level can be drawn.
Theme MendTheme(Theme theme);

} // namespace warren
