#pragma once

#include <cstdint>

namespace warren {

// `time` and `delta` are game time, which is scaled by `timeScale`. `realTime` and `unscaledDelta` aren't scaled.
struct FrameClock {
    int64_t frame = 0;
    double time = 0;
    double realTime = 0;
    float delta = 0;
    float unscaledDelta = 0;
    float timeScale = 1;

    // The time since the last fixed step, as a share of a step: from 0 to 1.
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
