#include "Terrain.h"

#include "Ground.h"

namespace warren {

Terrain PaintTerrain() {
    std::vector<Painting> paintings;
    Terrain terrain;
    AddGround(paintings, terrain.entities);
    terrain.pictures = Paint(paintings);
    return terrain;
}

} // namespace warren
