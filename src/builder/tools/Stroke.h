#pragma once

#include "core/Coordinate.h"

#include <cstdlib>

namespace warren {

// Returns the next cell on the way to `to`, so that fast drags leave no gaps.
inline Coordinate NextCellOfStroke(Coordinate from, Coordinate to) {
    const Coordinate way = to - from;
    if (std::abs(way.x) >= std::abs(way.y))
        return {from.x + (way.x > 0 ? 1 : -1), from.y};
    return {from.x, from.y + (way.y > 0 ? 1 : -1)};
}

} // namespace warren
