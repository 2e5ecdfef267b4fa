#include "shell/FramePace.h"

#include <thread>

namespace warren {

float FramePace::AwaitNextFrame(float displaySeconds) {
    // If the display limits the frame rate, frames may come slightly early. Waiting then would skip a refresh.
    constexpr float Early = 0.8f;
    const std::chrono::duration<float> wanted(displaySeconds);
    if (Clock::now() - _last < wanted * Early)
        std::this_thread::sleep_until(_last + std::chrono::duration_cast<Clock::duration>(wanted));
    const Clock::time_point now = Clock::now();
    const float seconds = std::chrono::duration<float>(now - _last).count();
    _last = now;
    return seconds;
}

} // namespace warren
