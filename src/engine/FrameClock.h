#pragma once

#include <cstdint>

namespace warren {

// Game time runs at `timeScale`; the unscaled frame time is the real one.
struct FrameClock {
    int64_t frame = 0;
    double time = 0;
    double realTime = 0;
    float delta = 0;
    float unscaledDelta = 0;
    float timeScale = 1;

    // From 0 to 1: how much of the time to the next fixed step has passed.
    float stepProgress = 0;

    void Advance(float seconds) {
        ++frame;
        unscaledDelta = seconds;
        delta = seconds * timeScale;
        time += delta;
        realTime += unscaledDelta;
    }
};

} // namespace warren
