#pragma once

#include <chrono>

namespace warren {

// Measures how long frames last. Waits if the display doesn't limit the frame rate, because the game would otherwise
// draw hundreds of frames that are never shown.
class FramePace {
public:
    // Waits until the next frame should begin. Returns the seconds since the last call.
    float AwaitNextFrame(float displaySeconds);

private:
    using Clock = std::chrono::steady_clock;

    Clock::time_point _last = Clock::now();
};

} // namespace warren
