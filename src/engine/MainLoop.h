#pragma once

#include "engine/Scene.h"

#include <functional>

namespace warren {

// Divides real time into frames and fixed steps.
class MainLoop {
public:
    static constexpr float FixedDelta = 0.032f;

    // After a long interruption the game drops the missed steps instead of catching up with all of them.
    static constexpr int MostStepsInFrame = 8;

    explicit MainLoop(Scene& scene) : _scene(scene) {}

    // Called in each frame, after all updates.
    std::function<void()> draw;

    void RunFrame(float seconds);

private:
    Scene& _scene;
    double _unstepped = 0;
};

} // namespace warren
