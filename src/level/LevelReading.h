#pragma once

#include "core/Coordinate.h"
#include "engine/Json.h"
#include "engine/OrderedMap.h"
#include "engine/Result.h"
#include "level/LevelMending.h"

#include <cstdint>
#include <functional>
#include <string_view>

namespace warren {

struct Tile;
struct TileObject;

// Limits for the JSON of a level. A full level of maximum size with 2,000 ground groups stays below them.
inline constexpr JsonLimits LevelLimits = {.bytes = 8 << 20, .values = 150'000, .comparisons = 2'000'000};

// The hash and the objects of a stored level. Any thread can read them with a catalogue of its own.
// LevelDefinition::FromJson() uses the game's catalogue, and so works only on the game's thread.
struct LevelReading {
    int32_t definitionHash = 0;
    OrderedMap<int32_t> objectCountByName; // includes contained objects

    // Fails if the level can't be played.
    static Result<LevelReading> Read(std::string_view json, Coordinate gridSize, const FindKind& findKind);
};

// Removes surplus objects: after the first object in a layer, only items are kept there. Calls
// `onRemove` before each removal.
void KeepOneInEachLayer(Tile& tile, const std::function<void(const TileObject& object)>& onRemove = {});

} // namespace warren
