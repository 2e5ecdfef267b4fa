#pragma once

#include "engine/Vector.h"

#include <cmath>
#include <numbers>

namespace warren {

// Rotates, scales and moves sprites. Use it for drawing only: its trigonometry may differ between machines.
struct Transform2D {
    Vector2 right{1, 0}; // direction and length of the transformed x axis
    Vector2 up{0, 1};
    Vector2 position;

    // Scales first, then rotates counter-clockwise, then moves.
    static Transform2D Of(Vector2 position, float degrees = 0, Vector2 scale = {1, 1}) {
        const float angle = degrees * (std::numbers::pi_v<float> / 180);
        const float cosine = std::cos(angle);
        const float sine = std::sin(angle);
        return {{cosine * scale.x, sine * scale.x}, {-sine * scale.y, cosine * scale.y}, position};
    }

    Vector2 ApplyToDirection(Vector2 v) const { return right * v.x + up * v.y; }
    Vector2 operator()(Vector2 point) const { return ApplyToDirection(point) + position; }

    // Applies `inner` first, then `outer`.
    friend Transform2D operator*(const Transform2D& outer, const Transform2D& inner) {
        return {outer.ApplyToDirection(inner.right), outer.ApplyToDirection(inner.up), outer(inner.position)};
    }
};

} // namespace warren
