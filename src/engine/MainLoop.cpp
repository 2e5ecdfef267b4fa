#include "engine/MainLoop.h"

#include <algorithm>

namespace warren {

namespace {

// Limits the length of a frame, in seconds. Some code goes through a frame in small steps, which would take far too
// long after a pause of days.
constexpr float LongestFrame = 10;

} // namespace

void MainLoop::RunFrame(float seconds) {
    _scene.BeginFrame(std::min(seconds, LongestFrame));

    constexpr double MostUnstepped = double(FixedDelta) * MostStepsInFrame;
    _unstepped = std::min(_unstepped + double(_scene.clock.delta), MostUnstepped);
    while (_unstepped >= double(FixedDelta)) {
        _unstepped -= double(FixedDelta);
        _scene.FixedStep();
    }

    _scene.clock.stepProgress = static_cast<float>(_unstepped / double(FixedDelta));

    _scene.Update();
    if (draw)
        draw();
    _scene.EndFrame();
}

} // namespace warren
