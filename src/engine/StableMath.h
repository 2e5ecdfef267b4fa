#pragma once

#include <cmath>
#include <cstdint>
#include <limits>

// The C library's trigonometry differs between machines, and a replay notices the last bit. These use only + - * /
// and the square root, whose results IEEE 754 fixes, so they agree everywhere.
namespace warren::StableMath {

// Radians; the error stays below 3e-16 for angles of up to a million, and grows slowly beyond.
double Sin(double angle);
double Cos(double angle);

// From 0 to pi, with an error below 5e-16; not a number outside -1 to 1.
double Acos(double cosine);

// Halves go to the even neighbour, whatever the rounding mode was meant for. The result is never a negative zero.
constexpr double RoundHalfToEven(double value) {
    // From here on a double has no fractional digits: adding this much drops them in the processor's own rounding.
    constexpr double WholeFrom = 0x1p52;
    if (value >= 0)
        return value < WholeFrom ? value + WholeFrom - WholeFrom : value;
    return value > -WholeFrom ? value - WholeFrom + WholeFrom : value;
}

// Drops the fraction. What does not fit ends at the nearer limit, where processors would disagree; what is not a
// number ends at the lower one.
constexpr int32_t ToInt(double value) {
    constexpr int32_t Least = std::numeric_limits<int32_t>::min();
    constexpr int32_t Greatest = std::numeric_limits<int32_t>::max();
    if (!(value > Least))
        return Least;
    return value < Greatest ? static_cast<int32_t>(value) : Greatest;
}

} // namespace warren::StableMath
