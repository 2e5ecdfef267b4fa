#pragma once

#include <cmath>
#include <cstdint>
#include <limits>

// The C library's trigonometric functions differ between machines in the last bit, which would break replays. The
// functions here use only + - * / and the square root, whose results IEEE 754 defines exactly.
namespace warren::StableMath {

// The angle is in radians. The error is below 3e-16 for angles up to a million, and grows slowly beyond.
double Sin(double angle);
double Cos(double angle);

// Returns 0 to pi, with an error below 5e-16. NaN if the argument isn't between -1 and 1.
double Acos(double cosine);

// Rounds halves to the even neighbour. Never returns a negative zero.
constexpr double RoundHalfToEven(double value) {
    // Doubles this large have no fraction. So adding and then subtracting this number rounds a value to an integer.
    constexpr double WholeFrom = 0x1p52;
    if (value >= 0)
        return value < WholeFrom ? value + WholeFrom - WholeFrom : value;
    return value > -WholeFrom ? value - WholeFrom + WholeFrom : value;
}

// Truncates. Values that don't fit become the nearest limit, where a plain cast would depend on the processor; NaN
// becomes the lower limit.
constexpr int32_t ToInt(double value) {
    constexpr int32_t Least = std::numeric_limits<int32_t>::min();
    constexpr int32_t Greatest = std::numeric_limits<int32_t>::max();
    if (!(value > Least))
        return Least;
    return value < Greatest ? static_cast<int32_t>(value) : Greatest;
}

} // namespace warren::StableMath
