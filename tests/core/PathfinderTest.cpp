#include "core/Pathfinder.h"

#include <gtest/gtest.h>

#include <optional>

namespace warren {
namespace {

// A map with the north at the top. A digit is the cost of entering a cell, and anything else is a wall.
class Area : public IPathfinderDelegate {
public:
    explicit Area(std::vector<std::string> rows) : _rows(std::move(rows)) {}

    bool CanWalkToCoordinate(const Pathfinder&, Coordinate coordinate) override { return At(coordinate) >= '0'; }

    int32_t CostForCoordinate(const Pathfinder&, Coordinate coordinate) override {
        priced += coordinate.Description();
        return At(coordinate) - '0';
    }

    std::string priced;

private:
    char At(Coordinate c) const {
        const int rowCount = static_cast<int>(_rows.size());
        const bool isInside = c.x >= 0 && c.y >= 0 && c.y < rowCount && c.x < static_cast<int>(_rows[0].size());
        return isInside ? _rows[rowCount - 1 - c.y][c.x] : '#';
    }

    std::vector<std::string> _rows;
};

// Returns the path as "[x, y]cost" for each node; empty if FindPath returns false.
std::optional<std::string> PathIn(Area& area, Coordinate start, Coordinate target) {
    Pathfinder pathfinder(area);
    std::vector<PathfinderNode> path;
    if (!pathfinder.FindPath(start, target, path))
        return {};

    std::string text;
    for (int i = 0; i < static_cast<int>(path.size()); ++i) {
        EXPECT_EQ(path[i].parent, i - 1);
        text += path[i].coordinate.Description() + FloatExtensions::ToString(path[i].gCost) + " ";
    }
    return text;
}

TEST(Pathfinder, DistinguishesUnreachableFromInvalidTargets) {
    Area area({"1#1", "11#"});
    EXPECT_EQ(PathIn(area, {0, 0}, {0, 0}), std::nullopt);
    EXPECT_EQ(PathIn(area, {0, 0}, {2, 0}), std::nullopt);
    EXPECT_EQ(PathIn(area, {0, 0}, {2, 1}), "");
    EXPECT_EQ(PathIn(area, {1, 1}, {0, 1}), "[1, 1]0 [0, 1]0 ") << "the start may be a wall";
}

TEST(Pathfinder, TakesTheNewestOfEqualNodes) {
    Area area({"11", "11"});
    EXPECT_EQ(PathIn(area, {0, 0}, {1, 1}), "[0, 0]0 [1, 0]1 [1, 1]0 ");
}

TEST(Pathfinder, KeepsTheFirstPathToANode) {
    Area area({"02", "11", "11"});
    EXPECT_EQ(PathIn(area, {0, 0}, {1, 2}), "[0, 0]0 [1, 0]1 [1, 1]2 [1, 2]0 ");
    // The search requests the cost of (0, 1) again when it visits (1, 1), although (0, 1) is already open.
    EXPECT_EQ(area.priced, "[0, 1][1, 0][1, 1][1, 2][0, 1][0, 2][1, 2]");
}

TEST(Pathfinder, SolvesALargeMaze) {
    constexpr int Size = 41;
    std::vector<std::string> rows(Size, std::string(Size, '1'));
    for (int row = 1; row < Size; row += 2)
        rows[row] = row % 4 == 1 ? std::string(Size - 1, '#') + "1" : "1" + std::string(Size - 1, '#');

    Area maze(rows);
    Pathfinder pathfinder(maze);
    std::vector<PathfinderNode> path;
    ASSERT_TRUE(pathfinder.FindPath({Size - 1, 0}, {0, Size - 1}, path));
    // The maze has 21 open rows. Between them are 20 walls with a gap at alternating ends, so the path runs along each
    // row.
    EXPECT_EQ(path.size(), 21u * Size + 20u);

    // A Pathfinder can be used for several searches.
    ASSERT_TRUE(pathfinder.FindPath({0, 0}, {1, 0}, path));
    EXPECT_EQ(path.size(), 2u);
}

} // namespace
} // namespace warren
