#pragma once

#include "engine/Scene.h"

#include <functional>

namespace warren {

// Turns the passing of real time into frames and fixed steps.
class MainLoop {
public:
    static constexpr float FixedDelta = 0.032f;

    // After a long pause the game goes on from where it was instead of racing to catch up.
    static constexpr int MostStepsInFrame = 8;

    explicit MainLoop(Scene& scene) : _scene(scene) {}

    // Called between the last update of a frame and its end.
    std::function<void()> draw;

    void RunFrame(float seconds);

private:
    Scene& _scene;
    double _unstepped = 0;
};

} // namespace warren
