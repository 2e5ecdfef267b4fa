#pragma once

#include <algorithm>
#include <cmath>

namespace warren {

// A value that swings to where it is sent. All that moves in the interface hangs on one, so that it can be sent
// elsewhere at any moment without a jerk.
struct Spring {
    float value = 0;
    float target = 0;
    float velocity = 0;    // a second
    float stiffness = 500; // the higher, the quicker
    float bounce = 0.4f;   // 0 doesn't swing beyond the target

    void JumpTo(float place) {
        value = target = place;
        velocity = 0;
    }

    bool IsAtRest() const { return value == target && velocity == 0; }

    // In short steps, so that a slow frame doesn't throw it off.
    void Advance(float seconds) {
        constexpr float Step = 1.f / 240;
        constexpr float Longest = 0.25f;
        constexpr float Still = 0.001f; // of what it travels by
        const float damping = 2 * std::sqrt(stiffness) * (1 - bounce);
        for (float left = std::min(seconds, Longest); left > 0 && !IsAtRest(); left -= Step) {
            const float step = std::min(left, Step);
            velocity += ((target - value) * stiffness - velocity * damping) * step;
            value += velocity * step;
            if (std::abs(target - value) < Still && std::abs(velocity) < Still * 60)
                JumpTo(target);
        }
    }
};

} // namespace warren
