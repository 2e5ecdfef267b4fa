#pragma once

#include <cmath>

namespace warren {

// Where a time that runs on and on, or what grows with it, is in a cycle of that length. A game may stand open for
// weeks: as a float its time would move in jerks from the third day, and then no more. So it is counted as a double,
// and is made a float here, when it is short.
inline float Wrapped(double value, double length) {
    return length > 0 ? static_cast<float>(std::fmod(value, length)) : 0;
}
float Wrapped(float value, double length) = delete;

} // namespace warren
