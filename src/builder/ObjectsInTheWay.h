#pragma once

#include "level/Tile.h"

#include <vector>

namespace warren {

struct EditedLevel;

// What can't stay on its tile beside a new object, in the order in which it is erased. The object may stand on ground,
// or float without any.
std::vector<TileObjectPtr> FindObjectsInTheWay(const EditedLevel& level, const Tile& tile, const TileObject& object,
                                               bool needsGround);

} // namespace warren
