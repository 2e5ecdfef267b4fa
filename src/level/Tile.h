#pragma once

#include "core/Coordinate.h"
#include "engine/RecordFwd.h"
#include "level/TileObject.h"

#include <cstdint>
#include <string>
#include <vector>

namespace warren {

// One cell and what is on it. A tile of a level is edited through the LevelDefinition.
struct Tile {
    Coordinate coordinate;
    std::vector<TileObjectPtr> objects;

    // The first that matches, or null.
    const TileObjectPtr& GroundObject() const { return ObjectForType(TileObjectType::Ground); }
    const TileObjectPtr& ObjectForType(TileObjectType type) const;
    const TileObjectPtr& ObjectInLayer(TileLayer layer) const;
    const TileObjectPtr& ObjectForObstacleType(ObstacleType type) const;
    // In all but the layer.
    const TileObjectPtr& ObjectSimilarTo(const TileObject& other) const;

    bool HasSolidGround() const;

    // By id alone.
    bool Contains(const TileObject& object) const;

    // The object's cell becomes this one. It may share its layer with others.
    void Insert(const TileObjectPtr& object);

    // The object that was removed; null, with an error in the log, when there is none.
    TileObjectPtr Remove(const TileObject& object);
    TileObjectPtr Remove(TileLayer layer);

    // By layer; objects in one layer keep their order.
    void SortObjects();

    std::string ToString() const;
    int32_t GetHashCode() const;

    bool operator==(const Tile& other) const;
};

template<> Record<Tile> Describe();

} // namespace warren
