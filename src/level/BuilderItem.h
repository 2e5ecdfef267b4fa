#pragma once

#include "core/Direction.h"
#include "engine/RecordFwd.h"
#include "level/Price.h"
#include "level/TileObjectKind.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <string>

namespace warren {

struct TileObject;

// An entry of the catalogue: one kind of object that a level can hold.
struct BuilderItem {
    std::string id;
    std::string storeProduct; // id of the product that offers the item
    std::string name;         // name of its objects and entities
    std::string displayName;
    std::string minAppVersion;
    TileObjectType type = TileObjectType::None;
    int32_t subType = 0;
    std::optional<MaterialType> materialType;
    std::optional<ElementalType> elementalType;
    TileLayer layer = TileLayer::None;
    std::optional<Direction> startDirection;
    std::optional<Price> unlockPrice;

    TileObjectKind Kind() const;

    // Creates an object without an id, which faces in the item's start direction.
    std::shared_ptr<TileObject> ToTileObject() const;
};

template<> Record<BuilderItem> Describe();

} // namespace warren
