#pragma once

#include "core/Coordinate.h"

namespace warren {

class EntityPool;
class LevelDefinition;
struct TileObject;

// Finds out which cells are connected at the start of a level: over solid ground with nothing on it but items and ice.
// Obstacles that can open, be pushed away or are only sometimes harmful count as closed.
namespace OpenWays {

bool IsClosedBy(const TileObject& object, const EntityPool& templates);
bool Connect(const LevelDefinition& level, const EntityPool& templates, Coordinate from, Coordinate to);

} // namespace OpenWays

} // namespace warren
