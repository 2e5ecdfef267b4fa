/*
 * Describes grid cells as text and as a record, finds the main direction between two cells, and
 * computes the bounds of a set of cells.
 */
#include "core/Coordinate.h"

#include "engine/Record.h"

#include <algorithm>
#include <cstdlib>
#include <limits>

namespace warren {

std::string Coordinate::Description() const {
    return "[" + std::to_string(x) + ", " + std::to_string(y) + "]";
}

Direction Coordinate::DirectionTowards(Coordinate other) const {
    // Widened to 64 bits, because the distance between two extreme 32-bit numbers doesn't fit into
    // 32.
    const int64_t toEast = int64_t(other.x) - x;
    const int64_t toNorth = int64_t(other.y) - y;
    if (std::abs(toNorth) > std::abs(toEast))
        return toNorth > 0 ? Direction::North : Direction::South;
    if (toEast == 0)
        return Direction::None;
    return toEast > 0 ? Direction::East : Direction::West;
}

CoordinateBounds CoordinateExtensions::GetCoordinateBounds(std::span<const Coordinate> coordinates) {
    // An empty list gets the bounds of the single cell (0, 0).
    if (coordinates.empty())
        return {{0, 0}, {1, 1}, {0, 0}};

    constexpr int32_t Greatest = std::numeric_limits<int32_t>::max();
    Coordinate min(Greatest, Greatest);
    Coordinate max;
    for (const Coordinate coordinate : coordinates) {
        min = {std::min(min.x, coordinate.x), std::min(min.y, coordinate.y)};
        max = {std::max(max.x, coordinate.x), std::max(max.y, coordinate.y)};
    }
    max = max + Coordinate(1, 1);
    // Cells from (2, 2) to (4, 4) give a max of (5, 5) and a mid of (3, 3), since 7 / 2 is cut to
    // 3.
    return {min, max, (max + min) / 2};
}

template<> Record<Coordinate> Describe() {
    return {
        {"x", &Coordinate::x},
        {"y", &Coordinate::y},
    };
}

} // namespace warren
