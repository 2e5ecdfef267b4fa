#pragma once

#include "engine/Color.h"
#include "engine/Vector.h"

#include <span>

namespace warren {

class DrawList;
struct Sprite;

// What one thing does to another far away: lights on the ground run from it to the other, on a slight bend, so that two
// ways in opposite directions lie apart.
namespace RunningLights {

struct Way {
    Vector2 start;
    Vector2 end;
    float margin = 0;                     // tiles at both ends that stay free
    std::span<const Vector2> covers = {}; // the middles of tiles under which it passes
};

struct Look {
    double seconds = 0; // for which they have run
    float size = 1;
    Color color = White;
};

void Draw(DrawList& list, const Sprite& light, const Way& way, const Look& look);

} // namespace RunningLights

} // namespace warren
