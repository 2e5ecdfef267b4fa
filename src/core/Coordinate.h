#pragma once

#include "core/Direction.h"
#include "core/FloatExtensions.h"
#include "engine/RecordFwd.h"

#include <array>
#include <compare>
#include <cstdint>
#include <span>
#include <string>

namespace warren {

// A tile of the grid. Sums and differences wrap around, so that extreme numbers in a stored level don't cause undefined
// behaviour.
struct Coordinate {
    int32_t x = 0; // grows to the east
    int32_t y = 0; // grows to the north

    constexpr Coordinate() = default;
    constexpr Coordinate(int32_t column, int32_t row) : x(column), y(row) {}
    // The nearest tile.
    constexpr explicit Coordinate(Vector2 v)
        : x(FloatExtensions::RoundToInt(v.x)), y(FloatExtensions::RoundToInt(v.y)) {}

    constexpr Vector2 ToVector2() const { return {static_cast<float>(x), static_cast<float>(y)}; }

    // Example: "[3, -2]".
    std::string Description() const;

    // Part of the hash that is stored with levels, so it must not change. Has too many collisions for hash tables.
    constexpr int32_t GetHashCode() const { return x ^ y; }

    constexpr bool operator==(const Coordinate&) const = default;

    // Sorts by row from south to north, then from west to east.
    constexpr std::strong_ordering operator<=>(const Coordinate& other) const {
        const auto rows = y <=> other.y;
        return rows != 0 ? rows : x <=> other.x;
    }

    friend constexpr Coordinate operator+(Coordinate a, Coordinate b) { return {Sum(a.x, b.x), Sum(a.y, b.y)}; }
    friend constexpr Coordinate operator-(Coordinate a, Coordinate b) {
        return {Difference(a.x, b.x), Difference(a.y, b.y)};
    }
    // Rounds towards zero. Division by 0 returns (0, 0).
    friend constexpr Coordinate operator/(Coordinate a, int32_t divisor) {
        return divisor == 0 ? Coordinate() : Coordinate(a.x / divisor, a.y / divisor);
    }

    constexpr Coordinate CoordinateInDirection(Direction direction) const {
        switch (direction) {
        case Direction::North:
            return *this + Coordinate(0, 1);
        case Direction::East:
            return *this + Coordinate(1, 0);
        case Direction::South:
            return *this + Coordinate(0, -1);
        case Direction::West:
            return *this + Coordinate(-1, 0);
        default:
            return *this;
        }
    }

    constexpr Coordinate CoordinateInDirection(Direction8 direction) const {
        constexpr int8_t Steps[][2] = {{0, 0}, {0, 1}, {1, 1}, {1, 0}, {1, -1}, {0, -1}, {-1, -1}, {-1, 0}, {-1, 1}};
        const auto index = static_cast<size_t>(direction);
        return index < std::size(Steps) ? *this + Coordinate(Steps[index][0], Steps[index][1]) : *this;
    }

    // Whether `other` is one of the four direct neighbours.
    constexpr bool IsAdjacent(Coordinate other) const {
        const Coordinate way = other - *this;
        return (way.x == 0 && (way.y == 1 || way.y == -1)) || (way.y == 0 && (way.x == 1 || way.x == -1));
    }

    // In the order west, east, north, south.
    constexpr std::array<Coordinate, 4> AdjacentCoordinates() const {
        return {CoordinateInDirection(Direction::West), CoordinateInDirection(Direction::East),
                CoordinateInDirection(Direction::North), CoordinateInDirection(Direction::South)};
    }

    // Clockwise from the north.
    constexpr std::array<Coordinate, 8> AdjacentCoordinate8s() const {
        std::array<Coordinate, 8> neighbours;
        for (size_t i = 0; i < neighbours.size(); ++i)
            neighbours[i] = CoordinateInDirection(static_cast<Direction8>(i + 1));
        return neighbours;
    }

    // The direction to `other` along the axis on which it is farther away. If both distances are equal, east or west.
    Direction DirectionTowards(Coordinate other) const;

private:
    static constexpr int32_t Sum(int32_t a, int32_t b) {
        return static_cast<int32_t>(static_cast<uint32_t>(a) + static_cast<uint32_t>(b));
    }
    static constexpr int32_t Difference(int32_t a, int32_t b) {
        return static_cast<int32_t>(static_cast<uint32_t>(a) - static_cast<uint32_t>(b));
    }
};

template<> Record<Coordinate> Describe();

struct CoordinateBounds {
    Coordinate min;
    Coordinate max; // one past the last column and row
    Coordinate mid;
};

namespace CoordinateExtensions {

// `max` is at least (1, 1), one past the first cell of a level, even if all coordinates are negative.
CoordinateBounds GetCoordinateBounds(std::span<const Coordinate> coordinates);

} // namespace CoordinateExtensions

} // namespace warren
