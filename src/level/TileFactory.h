#pragma once

#include "level/Tile.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace warren {

class Random;

// Creates tiles for small levels in code. New objects get their ids from `random`.
namespace TileFactory {

// The ground gets a random id if `objectId` is empty.
std::shared_ptr<Tile> GroundTile(Random& random, Coordinate coordinate, std::string objectId = {});
std::shared_ptr<Tile> GroundTileWithObject(Random& random, Coordinate coordinate, const TileObjectPtr& object);
std::shared_ptr<Tile> GroundTileWithObject(Random& random, Coordinate coordinate, std::string_view entityName);
std::shared_ptr<Tile> TileWithObjects(Coordinate coordinate, const std::vector<TileObjectPtr>& objects);
std::shared_ptr<Tile> TileWithObject(Coordinate coordinate, const TileObjectPtr& object);
std::shared_ptr<Tile> TileWithObject(Random& random, Coordinate coordinate, std::string_view entityName);

// Each of these functions creates a tile with ground and one object on it.
std::shared_ptr<Tile> RabbitTile(Random& random, Coordinate coordinate = {});
std::shared_ptr<Tile> EndGoalTile(Random& random, Coordinate coordinate);
std::shared_ptr<Tile> WallTile(Random& random, Coordinate coordinate);

} // namespace TileFactory

} // namespace warren
