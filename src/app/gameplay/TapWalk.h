#pragma once

#include "core/Coordinate.h"
#include "engine/Component.h"

namespace warren {

class LevelPlay;

struct TapGoal {
    Coordinate place;
    bool hasFront = false; // a gate, or a house: he comes to it from the south
};

// Where no hop is a puzzle, whoever taps on something wants to be there: his rabbit goes the shortest safe way, hop by
// hop, and then against or into what stands there: so a tap on the church rings its bell. Where it can't get, a pond,
// say, it goes as near as it can. Whatever he does meanwhile ends it.
class TapWalk final : public Component {
public:
    void Guide(LevelPlay& play) { _play = &play; }
    // To what is seen at that pixel, counted from the lower left.
    void GoTo(Vector2 pixel);

    void Update() override;

private:
    Routine Walk(TapGoal goal);

    LevelPlay* _play = nullptr;
    RoutineHandle _walking;
};

} // namespace warren
