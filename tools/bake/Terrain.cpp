/*
 * Collects the paintings of all kinds of terrain in one list, with the entities that some of them
 * add, and then paints the list in a single call.
 */
#include "Terrain.h"

#include "BreakableGround.h"
#include "Ground.h"
#include "Ice.h"
#include "Liquid.h"
#include "Walls.h"

namespace warren {

Terrain PaintTerrain() {
    std::vector<Painting> paintings;
    Terrain terrain;
    AddGround(paintings, terrain.entities);
    AddLiquid(paintings);
    AddBreakableGround(paintings, terrain.entities);
    AddIce(paintings, terrain.entities);
    AddWalls(paintings);
    terrain.pictures = Paint(paintings);
    return terrain;
}

} // namespace warren
