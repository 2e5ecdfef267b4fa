#pragma once

#include "level/Tile.h"

#include <vector>

namespace warren {

struct EditedLevel;

// Returns what must be erased from a tile before the object can be placed there, in the order of erasing. `needsGround`
// is false if the object floats.
std::vector<TileObjectPtr> FindObjectsInTheWay(const EditedLevel& level, const Tile& tile, const TileObject& object,
                                               bool needsGround);

} // namespace warren
