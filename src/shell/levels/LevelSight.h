#pragma once

#include "engine/Screen.h"
#include "engine/Vector.h"

namespace warren {

class LevelDefinition;
class ZBCamera;

// How much of a level is seen.
struct LevelSight {
    float rows = 10;   // of tiles on the screen
    float covered = 0; // a share of its height: by the buttons above, and by the level's name below

    // All of the level if it isn't too large. `room` is its size with what is seen around it, in tiles; `aspect` the
    // picture's width by its height.
    static LevelSight Of(Vector2 room, const Screen& screen, float aspect);

    static void FitCamera(ZBCamera& camera, const LevelDefinition& level, const Screen& screen, float aspect);
};

} // namespace warren
