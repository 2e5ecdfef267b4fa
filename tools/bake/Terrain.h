#pragma once

#include "BakedAnimation.h"
#include "BakedPicture.h"

namespace warren {

// Land, walls and liquid. They are computed, because they are too regular to be drawn by hand.
struct Terrain {
    BakedPictures pictures;
    BakedEntities entities;
};

Terrain PaintTerrain();

} // namespace warren
