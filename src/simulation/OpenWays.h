#pragma once

#include "core/Coordinate.h"

namespace warren {

class EntityPool;
class LevelDefinition;
struct TileObject;

// Where one can walk in a level as it begins: over land that holds, with nothing on it but items and ice. What opens,
// can be pushed away or only hurts now and then closes a way.
namespace OpenWays {

bool IsClosedBy(const TileObject& object, const EntityPool& templates);
bool Connect(const LevelDefinition& level, const EntityPool& templates, Coordinate from, Coordinate to);

} // namespace OpenWays

} // namespace warren
