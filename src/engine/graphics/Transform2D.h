#pragma once

#include "engine/Vector.h"

#include <cmath>
#include <numbers>

namespace warren {

// Turns, sizes and places a picture. For what is seen only: its trigonometry may differ between machines.
struct Transform2D {
    Vector2 right{1, 0}; // where a step along x leads
    Vector2 up{0, 1};
    Vector2 position;

    // Sized first, then turned counter-clockwise, then moved.
    static Transform2D Of(Vector2 position, float degrees = 0, Vector2 scale = {1, 1}) {
        const float angle = degrees * (std::numbers::pi_v<float> / 180);
        const float cosine = std::cos(angle);
        const float sine = std::sin(angle);
        return {{cosine * scale.x, sine * scale.x}, {-sine * scale.y, cosine * scale.y}, position};
    }

    Vector2 ApplyToDirection(Vector2 v) const { return right * v.x + up * v.y; }
    Vector2 operator()(Vector2 point) const { return ApplyToDirection(point) + position; }

    // First `inner`, then `outer`.
    friend Transform2D operator*(const Transform2D& outer, const Transform2D& inner) {
        return {outer.ApplyToDirection(inner.right), outer.ApplyToDirection(inner.up), outer(inner.position)};
    }
};

} // namespace warren
