#pragma once

#include <algorithm>
#include <cmath>

namespace warren {

// A value that moves to its target like a spring. Animations of the interface use it, because the target can change at
// any moment without a jerk.
struct Spring {
    float value = 0;
    float target = 0;
    float velocity = 0;    // per second
    float stiffness = 500; // the higher, the faster
    float bounce = 0.4f;   // 0: doesn't overshoot the target

    void JumpTo(float place) {
        value = target = place;
        velocity = 0;
    }

    bool IsAtRest() const { return value == target && velocity == 0; }

    // Advances in short steps, because a long one after a slow frame would overshoot.
    void Advance(float seconds) {
        constexpr float Step = 1.f / 240;
        constexpr float Longest = 0.25f;
        constexpr float Still = 0.001f; // distance and speed that count as at rest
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
