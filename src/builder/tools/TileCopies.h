#pragma once

#include "level/LevelContent.h"

#include <vector>

namespace warren {

class BuilderManager;

// Copies of tiles, with new ids. Objects that are linked to each other have linked copies.
struct TileCopies {
    std::vector<Tile> tiles;
    std::vector<LinkedGroundGroup> groups;

    // Copies the tiles, but leaves out required kinds, such as the rabbit, and those that have reached their limit.
    static TileCopies Of(const std::vector<Tile>& originals, BuilderManager& manager);
};

} // namespace warren
