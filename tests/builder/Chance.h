/*
 * Turns numbers from a Random into decisions, which repeat with the same seed and order of calls.
 */
#pragma once

#include "engine/Reproducible.h"

#include <vector>

namespace warren {

// Random decisions.
class Chance {
public:
    explicit Chance(Random& random) : _random(random) {}

    bool Happens(int oneIn) { return _random.Next(oneIn) == 0; }
    // Both ends are possible: Between(2, 5) adds 0 to 3 to 2.
    int Between(int from, int to) { return from + _random.Next(to - from + 1); }
    // The list must not be empty.
    template<class T> const T& Any(const std::vector<T>& items) {
        return items[static_cast<size_t>(_random.Next(static_cast<int32_t>(items.size())))];
    }

private:
    Random& _random;
};

} // namespace warren
