#include "core/Coordinate.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <limits>
#include <vector>

namespace warren {

// Makes failed comparisons print the coordinates.
static void PrintTo(Coordinate coordinate, std::ostream* stream) {
    *stream << coordinate.Description();
}

namespace {

TEST(Coordinate, Arithmetic) {
    EXPECT_EQ(Coordinate(5, -3) / 2, Coordinate(2, -1));
    EXPECT_EQ(Coordinate(5, -3) / 0, Coordinate());
    EXPECT_EQ(Coordinate(Vector2{0.5f, -1.5f}), Coordinate(0, -2));
    EXPECT_EQ(Coordinate(std::numeric_limits<int32_t>::max(), 0) + Coordinate(1, 0),
              Coordinate(std::numeric_limits<int32_t>::min(), 0));
    EXPECT_EQ(Coordinate(1, 2).GetHashCode(), 3);
    EXPECT_EQ(Coordinate(3, -2).Description(), "[3, -2]");
}

TEST(Coordinate, SortsByRow) {
    std::vector<Coordinate> cells = {{1, 0}, {0, 1}, {0, 0}};
    std::ranges::sort(cells);
    EXPECT_EQ(cells, (std::vector<Coordinate>{{0, 0}, {1, 0}, {0, 1}}));
}

TEST(Coordinate, Neighbours) {
    const Coordinate cell(2, 3);
    EXPECT_EQ(cell.AdjacentCoordinates(), (std::array<Coordinate, 4>{{{1, 3}, {3, 3}, {2, 4}, {2, 2}}}));
    EXPECT_EQ(cell.AdjacentCoordinate8s(),
              (std::array<Coordinate, 8>{{{2, 4}, {3, 4}, {3, 3}, {3, 2}, {2, 2}, {1, 2}, {1, 3}, {1, 4}}}));
    EXPECT_EQ(
        std::ranges::count_if(cell.AdjacentCoordinate8s(), [=](Coordinate other) { return cell.IsAdjacent(other); }),
        4);
    EXPECT_FALSE(cell.IsAdjacent(cell));
    EXPECT_EQ(cell.CoordinateInDirection(static_cast<Direction8>(9)), cell);
}

TEST(Coordinate, DirectionTowards) {
    const std::pair<Coordinate, Direction> cases[] = {
        {{2, 2}, Direction::East},   {{-2, 2}, Direction::West}, {{1, 2}, Direction::North},
        {{0, -5}, Direction::South}, {{0, 0}, Direction::None},
    };
    for (const auto& [target, direction] : cases)
        EXPECT_EQ(Coordinate().DirectionTowards(target), direction) << target.Description();
}

TEST(Coordinate, Bounds) {
    const std::pair<std::vector<Coordinate>, std::array<Coordinate, 3>> cases[] = {
        {{}, {{{0, 0}, {1, 1}, {0, 0}}}},
        {{{2, 5}, {4, 1}}, {{{2, 1}, {5, 6}, {3, 3}}}},
        {{{-3, -2}}, {{{-3, -2}, {1, 1}, {-1, 0}}}},
    };
    for (const auto& [cells, expected] : cases) {
        const auto [min, max, mid] = CoordinateExtensions::GetCoordinateBounds(cells);
        EXPECT_EQ((std::array{min, max, mid}), expected);
    }
}

} // namespace
} // namespace warren
