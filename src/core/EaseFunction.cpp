/*
 * Maps linear progress to eased progress with one formula per curve. It keeps no state, and sine
 * and cosine go through StableMath, narrowed to float before further use.
 */
#include "core/EaseFunction.h"

#include "engine/StableMath.h"

#include <algorithm>

namespace warren {

namespace {

constexpr float Pi = 3.1415927f;

float Sin(float angle) {
    return static_cast<float>(StableMath::Sin(angle));
}

float Cos(float angle) {
    return static_cast<float>(StableMath::Cos(angle));
}

} // namespace

// Don't reorder these operations: the resulting positions are hashed, so even the last bit matters.
float Easing::ApplyEaseToProgress(float p, EaseFunction function) {
    switch (function) {
    case EaseFunction::Linear:
        return p;
    case EaseFunction::QuadraticIn:
        return p * p;
    case EaseFunction::QuadraticOut:
        return Quadratic::Out(p);
    case EaseFunction::QuadraticInOut: {
        const float a = p + p;
        // Two parabolas that meet at 0.5. For p = 0.75, a is 1.5 and the second gives (0.5 * -1.5
        // - 1) * -0.5 = 0.875.
        return a < 1 ? a * (a * 0.5f) : ((a - 1) * ((a - 1) - 2) - 1) * -0.5f;
    }
    case EaseFunction::CubicIn:
        return (p * p) * p;
    case EaseFunction::CubicOut: {
        const float q = p - 1;
        return q * (q * q) + 1;
    }
    case EaseFunction::CubicInOut: {
        const float a = p + p;
        const float q = a - 2;
        // For p = 0.75, q is -0.5 and the result (-0.125 + 2) * 0.5 = 0.9375.
        return a < 1 ? a * (a * (a * 0.5f)) : (q * (q * q) + 2) * 0.5f;
    }
    case EaseFunction::SinusoidalIn:
        return 1 - Cos((p * Pi) * 0.5f);
    case EaseFunction::SinusoidalOut:
        return Sin((p * Pi) * 0.5f);
    case EaseFunction::SinusoidalInOut:
        return (1 - Cos(p * Pi)) * 0.5f;
    }
    // Reached only by values outside the enumeration, since each case returns.
    return std::clamp(p, 0.0f, 1.0f);
}

} // namespace warren
