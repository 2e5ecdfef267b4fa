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

// The curve at a progress, which may lie outside 0 to 1. A function that does not exist clamps the progress.
float ApplyEaseToProgress(float progress, EaseFunction function);

namespace Quadratic {

constexpr float Out(float progress) {
    return (2 - progress) * progress;
}

} // namespace Quadratic

} // namespace Easing

} // namespace warren
