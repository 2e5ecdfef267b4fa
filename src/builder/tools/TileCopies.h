#pragma once

#include "level/LevelContent.h"

#include <vector>

namespace warren {

class BuilderManager;

// Tiles with objects that the level doesn't have yet. What belongs together among the originals does so among the
// copies.
struct TileCopies {
    std::vector<Tile> tiles;
    std::vector<LinkedGroundGroup> groups;

    // Without what a level has only once, and what it has enough of.
    static TileCopies Of(const std::vector<Tile>& originals, BuilderManager& manager);
};

} // namespace warren
