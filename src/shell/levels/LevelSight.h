#pragma once

#include "engine/Screen.h"
#include "engine/Vector.h"

namespace warren {

// From how far a level is looked at, in rows of tiles on the screen.
struct LevelSight {
    float closeUp = 7.5f; // of a winner
    float usual = 10;
    float fromAfar = 15;
    float covered = 0; // a share of the height: by the buttons above, and by the level's name below

    // `room` is the level with what is seen around it, in tiles; `aspect` the picture's width by its height.
    static LevelSight Of(Vector2 room, const Screen& screen, float aspect);
};

} // namespace warren
