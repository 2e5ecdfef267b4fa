#pragma once

#include "core/Coordinate.h"
#include "engine/OrderedMap.h"
#include "engine/RecordFwd.h"
#include "level/Movement.h"
#include "level/Theme.h"
#include "level/Tile.h"

#include <array>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// The content of a level as it is stored.
namespace warren {

// Ground objects that move together as one block.
struct LinkedGroundGroup {
    std::string id;
    std::vector<std::string> groundObjectIds;
    std::optional<PositionalMovement> positionalMovement;

    std::string Description() const;
    int32_t GetHashCode() const;

    // Ignores the id.
    friend bool operator==(const LinkedGroundGroup& a, const LinkedGroundGroup& b) {
        return a.groundObjectIds == b.groundObjectIds && a.positionalMovement == b.positionalMovement;
    }
};

// The ids of two linked holes, the lower one first.
struct IdPair {
    std::string id1;
    std::string id2;

    bool Has(std::string_view id) const { return id1 == id || id2 == id; }
    std::array<std::string_view, 2> ToArray() const { return {id1, id2}; }
    int32_t GetHashCode() const;

    friend bool operator==(const IdPair&, const IdPair&) = default;
};

// A sprite of the sand around the ground.
struct SpriteNameCoordinate {
    std::string spriteName;
    Coordinate coordinate;
    int32_t sortingOrder = 0; // never stored
};

// Lists which grounds move together, and which holes are linked. The builder keeps copies of it for undo.
struct LinkContext {
    OrderedMap<LinkedGroundGroup> linkedGroundGroupById;
    std::vector<IdPair> linkedHoleIdPairs; // the position in this list decides the colour of a pair
};

struct LevelContent : LinkContext {
    int32_t version = 0;
    Theme theme = Theme::Forest;
    Coordinate gridSize;
    std::vector<std::shared_ptr<Tile>> tiles;
    std::vector<SpriteNameCoordinate> sandSpriteNameCoordinates;
};

template<> Record<LinkedGroundGroup> Describe();
template<> Record<IdPair> Describe();
template<> Record<SpriteNameCoordinate> Describe();
template<> Record<LevelContent> Describe();

} // namespace warren
