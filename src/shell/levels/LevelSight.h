#pragma once

#include "engine/Screen.h"
#include "engine/Vector.h"

namespace warren {

class LevelDefinition;
class ZBCamera;

// How much of a level is visible.
struct LevelSight {
    float rows = 10; // height of the screen in tiles
    // Fraction of the screen's height that is covered by buttons at the top, and the same again by the level's name at
    // the bottom.
    float covered = 0;

    // Shows the whole level if it isn't too large. `room` is the size of the level and its margin, in tiles; `aspect`
    // is the width of the picture divided by its height.
    static LevelSight Of(Vector2 room, const Screen& screen, float aspect);

    static void FitCamera(ZBCamera& camera, const LevelDefinition& level, const Screen& screen, float aspect);
};

} // namespace warren
