#pragma once

#include <cmath>

namespace warren {

// The position of a steadily growing time within a cycle of the given length. The time must be a double: a float
// becomes too coarse for smooth movement once the game has run for a few days.
inline float Wrapped(double value, double length) {
    return length > 0 ? static_cast<float>(std::fmod(value, length)) : 0;
}
float Wrapped(float value, double length) = delete;

} // namespace warren
