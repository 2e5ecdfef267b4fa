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

// Room for a full level of the greatest size, which has a value in eight bytes, and 2,000 groups.
inline constexpr JsonLimits LevelLimits = {.bytes = 8 << 20, .values = 150'000, .comparisons = 2'000'000};

// What games find in stored content. For those who have a catalogue of their own, on whatever thread: a LevelDefinition
// belongs to the game's.
struct LevelReading {
    int32_t definitionHash = 0;
    OrderedMap<int32_t> objectCountByName; // contained ones included

    // Fails for what no game can read.
    static Result<LevelReading> Read(std::string_view json, Coordinate gridSize, const FindKind& findKind);
};

// Within a tile a layer holds one object that is no item, and none above an item that came first. Tells of each object
// that goes.
void KeepOneInEachLayer(Tile& tile, const std::function<void(const TileObject& object)>& onRemove = {});

} // namespace warren
