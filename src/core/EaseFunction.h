#pragma once

#include <cstdint>

namespace warren {

enum class EaseFunction : int16_t {
    Linear,
    QuadraticIn,
    QuadraticOut,
    QuadraticInOut,
    CubicIn,
    CubicOut,
    CubicInOut,
    SinusoidalIn,
    SinusoidalOut,
    SinusoidalInOut,
};

namespace Easing {

// The eased value at `progress`, which may be outside 0 to 1. For an unknown function, returns the progress limited to
// 0 to 1.
float ApplyEaseToProgress(float progress, EaseFunction function);

namespace Quadratic {

constexpr float Out(float progress) {
    return (2 - progress) * progress;
}

} // namespace Quadratic

} // namespace Easing

} // namespace warren
