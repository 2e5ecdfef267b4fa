#pragma once

#include "core/Coordinate.h"
#include "engine/RecordFwd.h"
#include "level/TileObject.h"

#include <cstdint>
#include <string>
#include <vector>

namespace warren {

// One cell and the objects on it. To edit a tile of a level, use the LevelDefinition.
struct Tile {
    Coordinate coordinate;
    std::vector<TileObjectPtr> objects;

    // The first matching object; null if there is none.
    const TileObjectPtr& GroundObject() const { return ObjectForType(TileObjectType::Ground); }
    const TileObjectPtr& ObjectForType(TileObjectType type) const;
    const TileObjectPtr& ObjectInLayer(TileLayer layer) const;
    const TileObjectPtr& ObjectForObstacleType(ObstacleType type) const;
    // The first object of the same kind. Ignores the layer.
    const TileObjectPtr& ObjectSimilarTo(const TileObject& other) const;

    bool HasSolidGround() const;

    // Compares ids only.
    bool Contains(const TileObject& object) const;

    // Moves the object to this cell. Other objects may be in the same layer.
    void Insert(const TileObjectPtr& object);

    // Returns the removed object. Returns null, and logs an error, if there is none.
    TileObjectPtr Remove(const TileObject& object);
    TileObjectPtr Remove(TileLayer layer);

    // Sorts by layer. Objects in the same layer keep their order.
    void SortObjects();

    std::string ToString() const;
    int32_t GetHashCode() const;

    bool operator==(const Tile& other) const;
};

template<> Record<Tile> Describe();

} // namespace warren
