#pragma once

#include "engine/StableMath.h"

#include <cassert>
#include <cmath>
#include <cstdint>
#include <string>

// Halves are rounded to the even neighbour. There is no function for equality: compare floats exactly, with ==.
namespace warren::FloatExtensions {

// 10 to the power of `digits`, which must be from 0 to 15.
constexpr double PowerOfTen(int digits) {
    constexpr double Powers[] = {1e0, 1e1, 1e2, 1e3, 1e4, 1e5, 1e6, 1e7, 1e8, 1e9, 1e10, 1e11, 1e12, 1e13, 1e14, 1e15};
    assert(digits >= 0 && digits <= 15);
    return Powers[digits];
}

// Calculates in double precision and then converts to float. Simulated positions depend on this.
constexpr float Round(float value, int digits) {
    const double power = PowerOfTen(digits);
    return static_cast<float>(StableMath::RoundHalfToEven(value * power) / power);
}

constexpr int32_t RoundToInt(float value) {
    return StableMath::ToInt(StableMath::RoundHalfToEven(value));
}

constexpr int32_t SecondsToMillis(float seconds) {
    return RoundToInt(seconds * 1000.0f);
}

// Rounds to the nearest multiple of `interval`.
constexpr float RoundNearest(float value, float interval) {
    return static_cast<float>(StableMath::RoundHalfToEven(value / interval)) * interval;
}

inline float Floor(float value, int digits) {
    const auto power = static_cast<float>(PowerOfTen(digits));
    return std::floor(power * value) / power;
}

inline float Ceil(float value, int digits) {
    const auto power = static_cast<float>(PowerOfTen(digits));
    return std::ceil(power * value) / power;
}

inline int32_t CeilToInt(float value) {
    return StableMath::ToInt(std::ceil(value));
}

// The shortest decimal number that parses to the same value, never with an exponent.
std::string ToString(float value);

} // namespace warren::FloatExtensions
