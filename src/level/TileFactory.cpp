/*
 * Builds tiles from catalogue names or from existing objects. NewObject fetches an object by name
 * and gives it a random id, and the public functions pass their objects on until TileWithObjects
 * inserts them into a new tile. An unknown name doesn't fail: the tile is just created without
 * that object.
 */
#include "level/TileFactory.h"

#include "level/LocalBuilderItemManager.h"

#include <utility>

namespace warren::TileFactory {

namespace {

// Null if the name is unknown.
TileObjectPtr NewObject(Random& random, std::string_view entityName) {
    const TileObjectPtr object = LocalBuilderItemManager::GetTileObject(entityName);
    // Passes no test for used ids, so nothing here checks that a new id is unique.
    if (object)
        object->AssignRandomId(random);
    return object;
}

} // namespace

std::shared_ptr<Tile> GroundTile(Random& random, Coordinate coordinate, std::string objectId) {
    const TileObjectPtr ground = NewObject(random, "ground");
    // Replaces the random id after it was drawn, so `random` advances equally with and without a
    // given id.
    if (ground && !objectId.empty())
        ground->id = std::move(objectId);
    return TileWithObject(coordinate, ground);
}

std::shared_ptr<Tile> GroundTileWithObject(Random& random, Coordinate coordinate, const TileObjectPtr& object) {
    return TileWithObjects(coordinate, {NewObject(random, "ground"), object});
}

std::shared_ptr<Tile> GroundTileWithObject(Random& random, Coordinate coordinate, std::string_view entityName) {
    // The ground draws its id before the object does, so the same state of `random` gives both the
    // same ids again.
    const TileObjectPtr ground = NewObject(random, "ground");
    return TileWithObjects(coordinate, {ground, NewObject(random, entityName)});
}

// The tile shares the given objects instead of copying them, and Insert changes their start
// coordinate.
std::shared_ptr<Tile> TileWithObjects(Coordinate coordinate, const std::vector<TileObjectPtr>& objects) {
    auto tile = std::make_shared<Tile>();
    tile->coordinate = coordinate;
    for (const TileObjectPtr& object : objects) {
        // Skips the nulls that NewObject returns for unknown names, because Insert dereferences
        // its argument.
        if (object)
            tile->Insert(object);
    }
    return tile;
}

std::shared_ptr<Tile> TileWithObject(Coordinate coordinate, const TileObjectPtr& object) {
    return TileWithObjects(coordinate, {object});
}

std::shared_ptr<Tile> TileWithObject(Random& random, Coordinate coordinate, std::string_view entityName) {
    return TileWithObject(coordinate, NewObject(random, entityName));
}

std::shared_ptr<Tile> RabbitTile(Random& random, Coordinate coordinate) {
    return GroundTileWithObject(random, coordinate, "rabbit");
}

std::shared_ptr<Tile> EndGoalTile(Random& random, Coordinate coordinate) {
    return GroundTileWithObject(random, coordinate, "portal_ground");
}

std::shared_ptr<Tile> WallTile(Random& random, Coordinate coordinate) {
    return GroundTileWithObject(random, coordinate, "wall_metal");
}

} // namespace warren::TileFactory
