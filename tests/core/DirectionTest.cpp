/*
 * Checks the conversions between vectors, angles, directions and letters, mostly with tables of
 * inputs and expected results. Two angle conventions meet here: vectors are measured
 * counterclockwise from east, while rotations run clockwise from north. The loops over the
 * enumerators check round trips, so a conversion and its reverse have to be changed together.
 */
#include "core/Direction.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace warren {
namespace {

using namespace DirectionExtensions;

TEST(Direction, FromAVector) {
    struct Case {
        Vector2 v;
        Direction direction;
        Direction8 direction8;
    };
    // A diagonal lies between two of the four directions and goes to the clockwise one: (1, 1) is
    // East and (-1, 1) is North. With eight directions the limit is 22.5 degrees from an axis, so
    // (2, 1) at about 26.6 degrees is NorthEast, while (1, -3), about 18.4 degrees from south,
    // stays South. A vector as short as 0.000001 has no direction.
    const Case cases[] = {
        {{1, 0}, Direction::East, Direction8::East},        {{0, 1}, Direction::North, Direction8::North},
        {{-1, 0}, Direction::West, Direction8::West},       {{0, -1}, Direction::South, Direction8::South},
        {{1, 1}, Direction::East, Direction8::NorthEast},   {{-1, 1}, Direction::North, Direction8::NorthWest},
        {{-1, -1}, Direction::West, Direction8::SouthWest}, {{1, -1}, Direction::South, Direction8::SouthEast},
        {{2, 1}, Direction::East, Direction8::NorthEast},   {{1, -3}, Direction::South, Direction8::South},
        {{1, -2}, Direction::South, Direction8::SouthEast}, {{2, -1}, Direction::East, Direction8::SouthEast},
        {{1, -0.01f}, Direction::East, Direction8::East},   {{0.000001f, 0}, Direction::None, Direction8::None},
    };
    for (const auto& [v, direction, direction8] : cases) {
        EXPECT_EQ(ToDirection(v), direction) << v.x << ", " << v.y;
        EXPECT_EQ(ToDirection8(v), direction8) << v.x << ", " << v.y;
    }
}

TEST(Direction, AxesAndDiagonalsHaveExactAngles) {
    const Vector2 around[] = {{1, 0}, {1, 1}, {0, 1}, {-1, 1}, {-1, 0}, {-1, -1}, {0, -1}, {1, -1}};
    for (size_t i = 0; i < std::size(around); ++i)
        EXPECT_EQ(ToDegrees(around[i]), 45.0f * static_cast<float>(i));
    // In float precision, adding 360 to this tiny negative angle gives exactly 360, which must
    // become 0.
    EXPECT_EQ(ToDegrees(Vector2{1, -1e-9f}), 0);
}

TEST(Direction, FromARotation) {
    using DirectionHelper::DirectionFromRotation;
    // A limit between two quarters belongs to North or South: 45 is still North, 45.1 is East, and
    // 135 is already South.
    const std::pair<float, Direction> quarters[] = {
        {45, Direction::North},  {45.1f, Direction::East}, {135, Direction::South}, {225, Direction::South},
        {315, Direction::North}, {-90, Direction::West},   {720, Direction::North}, {350, Direction::North},
    };
    for (const auto& [degrees, direction] : quarters)
        EXPECT_EQ(DirectionFromRotation(degrees), direction) << degrees;

    using DirectionHelper::Direction8FromRotation;
    // Unlike a quarter, an eighth begins at its own angle instead of being centred on it: 44.9 is
    // still North, and -1 counts as 359, which is NorthWest.
    const std::pair<float, Direction8> eighths[] = {
        {44.9f, Direction8::North}, {45, Direction8::NorthEast}, {-1, Direction8::NorthWest},
        {360, Direction8::North},   {-1e-6f, Direction8::North}, // must not be rounded up to 360
    };
    for (const auto& [degrees, direction] : eighths)
        EXPECT_EQ(Direction8FromRotation(degrees), direction) << degrees;

    EXPECT_EQ(ClampRotation(-720), 0);
    EXPECT_EQ(ClampRotation(359.5f), 359.5f);
    EXPECT_EQ(ClampRotation(1e30f), std::fmod(1e30f, 360.0f)); // even a huge angle must not take long
}

TEST(Direction, TurnsAndOpposites) {
    for (const Direction direction : DirectionHelper::Enumerator()) {
        EXPECT_EQ(Rotate(Rotate(direction, true), false), direction);
        EXPECT_EQ(Rotate(Rotate(direction, true), true), Opposite(direction));
        // For a Direction, ToDegrees must give the clockwise angle from north. The 90 degrees of a
        // vector to the north would come back as East.
        EXPECT_EQ(DirectionHelper::DirectionFromRotation(ToDegrees(direction)), direction);
    }
    for (const Direction8 direction : DirectionHelper::Enumerator8()) {
        EXPECT_EQ(Rotate(Rotate(direction, true), false), direction);
        EXPECT_EQ(Opposite(Opposite(direction)), direction);
        EXPECT_EQ(ToDirection8(ToVector2(direction)), direction);
        EXPECT_EQ(ToVector2(Opposite(direction)), ToVector2(direction) * -1);
    }
    EXPECT_EQ(Rotate(Direction::North, true), Direction::East);
    EXPECT_EQ(Rotate(Direction8::None, true), Direction8::North);
    EXPECT_EQ(Opposite(Direction::None), Direction::None);
    EXPECT_EQ(Opposite(Direction8::None), Direction8::None);

    const std::array counterClockwise = {Direction::East, Direction::North, Direction::West, Direction::South};
    EXPECT_EQ(DirectionHelper::Enumerator(Direction::East, false), counterClockwise);
}

TEST(Direction, Letters) {
    EXPECT_EQ(ToChar(Direction::None), "c");
    EXPECT_EQ(ToChar(static_cast<Direction>(-1)), "");
    EXPECT_EQ(ToStringLower(Direction::West), "west");
    EXPECT_EQ(ToChars(Direction8::SouthEast), "es");
    EXPECT_EQ(ToChars(Direction16::NorthEastSouthWest), "nesw");
    EXPECT_EQ(ToChars(Direction16::West), "w");
    // Mirroring swaps e and w, then restores the order n, e, s, w: "nes" becomes "nws" and is
    // returned as "nsw".
    EXPECT_EQ(MirrorXDirectionString("nes"), "nsw");
    EXPECT_EQ(MirrorXDirectionString("sw"), "es");
    EXPECT_EQ(MirrorXDirectionString("ew"), "ew");

    for (const Direction8 direction : DirectionHelper::Enumerator8()) {
        std::string letters;
        for (const Direction side : ToDirections(direction))
            letters += ToChar(side);
        EXPECT_EQ(letters, ToChars(direction));
    }
    EXPECT_EQ(ToDirections(Direction8::None).size(), 1u);
    EXPECT_TRUE(ToDirections(static_cast<Direction8>(9)).empty());
}

} // namespace
} // namespace warren
