#pragma once

#include <chrono>

namespace warren {

// Tells how long frames last, and lets none be shorter than the display's: where nothing else waits for it, a game
// would draw hundreds of frames that nobody sees.
class FramePace {
public:
    // The seconds since the last call.
    float AwaitNextFrame(float displaySeconds);

private:
    using Clock = std::chrono::steady_clock;

    Clock::time_point _last = Clock::now();
};

} // namespace warren
