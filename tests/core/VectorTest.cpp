/*
 * Checks the vector, line and rectangle helpers with values that can be worked out by hand. Much
 * of it pins down choices at boundaries: how halves are rounded, whether touching counts as
 * crossing, and whether a rectangle contains its own edge. Exact comparison is used except where
 * rotation brings in rounding errors.
 */
#include "core/RectExtensions.h"
#include "core/VectorExtensions.h"
#include "core/VectorHelper.h"

#include <gtest/gtest.h>

namespace warren {
namespace {

using namespace VectorExtensions;

TEST(Vector, ToleranceComparesRoundedValues) {
    // Halves go to the even number: 2.5 becomes 2 and 3.5 becomes 4.
    EXPECT_TRUE(EqualsWithTolerance(Vector2{2.5f, 0}, Vector2{2, 0}, 0));
    EXPECT_TRUE(EqualsWithTolerance(Vector2{3.5f, 0}, Vector2{4, 0}, 0));
    EXPECT_FALSE(EqualsWithTolerance(Vector2{2.5f, 0}, Vector2{3, 0}, 0));
    // The last argument is a number of decimals, not a distance. These values are only 0.0002
    // apart but round to 0.01 and 0.02.
    EXPECT_FALSE(EqualsWithTolerance(Vector2{0, 0.0149f}, Vector2{0, 0.0151f}, 2));
    EXPECT_FALSE(EqualsWithTolerance(Vector3{0, 0, 1}, Vector3{0, 0, 2}, 0));
}

TEST(Vector, Components) {
    EXPECT_EQ(Round(Vector3{0.12344f, -1.23456f, -0.00001f}, 4), (Vector3{0.1234f, -1.2346f, 0}));
    // 0.74 / 0.5 = 1.48 rounds to 1 step, so 0.5; 1.3 / 0.5 = 2.6 rounds to 3 steps, so 1.5.
    EXPECT_EQ(RoundNearest(Vector2{0.74f, 1.3f}, 0.5f), (Vector2{0.5f, 1.5f}));
    EXPECT_EQ(Ceil(Vector2{1.21f, -1.21f}, 1), (Vector2{1.3f, -1.2f}));
    // For x the bounds are the wrong way round, 10 to 0. The lower one is decisive, so 5 becomes
    // 10.
    EXPECT_EQ(Clamp(Vector2{5, 5}, Vector2{10, 0}, Vector2{0, 3}), (Vector2{10, 3}));
    EXPECT_EQ(Description(Vector2{1.5f, -2}), "{1.5, -2}");
    // At most four decimals are written, without trailing zeros and without an exponent for large
    // numbers.
    EXPECT_EQ(Description(Vector3{0.00001f, 0.00012f, 1000000}), "{0, 0.0001, 1000000}");
}

TEST(Vector, RotatesCounterClockwise) {
    const Vector2 north = Rotate(Vector2{1, 0}, 90);
    // The cosine of 90 degrees is not exactly zero in floating point, so a small error is allowed.
    EXPECT_NEAR(north.x, 0, 1e-6);
    EXPECT_NEAR(north.y, 1, 1e-6);
    EXPECT_EQ(DistanceTo(Vector2{1, 1}, Vector2{4, 5}), 5);
}

TEST(VectorHelper, SegmentsThatCross) {
    struct Case {
        Vector2 p1, p2, p3, p4;
        std::optional<Vector2> crossing;
    };
    // Turning a segment round must not change the result, and shared end points count as a
    // crossing. Parallel segments have none, even if they overlap on one line.
    const Case cases[] = {
        {{0, 0}, {4, 4}, {0, 4}, {4, 0}, Vector2{2, 2}},
        {{0, 0}, {4, 4}, {4, 0}, {0, 4}, Vector2{2, 2}},
        {{0, 0}, {2, 0}, {2, 0}, {2, 2}, Vector2{2, 0}}, // the segments only touch
        {{0, 0}, {1, 1}, {0, 4}, {4, 0}, {}},            // the segments would cross if the first one were longer
        {{0, 0}, {4, 0}, {1, 1}, {3, 1}, {}},
        {{0, 0}, {4, 0}, {1, 0}, {3, 0}, {}}, // both segments are on one line
    };
    for (const auto& [p1, p2, p3, p4, crossing] : cases) {
        EXPECT_EQ(VectorHelper::GetLineIntersection(p1, p2, p3, p4), crossing);
        EXPECT_EQ(VectorHelper::LineSegmentIntersection(p1, p2, p3, p4), crossing.has_value());
    }
}

TEST(VectorHelper, RaysOnlyCrossInFrontOfTheirOrigins) {
    // The arguments are origin and direction of each ray. These meet at (5, 0); reversing either
    // direction moves that point behind an origin.
    EXPECT_TRUE(VectorHelper::GetRaysIntersect({0, 0}, {1, 0}, {5, -3}, {0, 1}));
    EXPECT_FALSE(VectorHelper::GetRaysIntersect({0, 0}, {-1, 0}, {5, -3}, {0, 1}));
    EXPECT_FALSE(VectorHelper::GetRaysIntersect({0, 0}, {1, 0}, {5, -3}, {0, -1}));
    EXPECT_FALSE(VectorHelper::GetRaysIntersect({0, 0}, {1, 0}, {0, 1}, {1, 0}));
}

TEST(Rect, Extensions) {
    using namespace RectExtensions;
    const Rect rect = {0, 0, 4, 3};
    // The overlap runs from 2 to 4 in x and from 1 to 3 in y.
    EXPECT_EQ(Intersection(rect, {2, 1, 9, 9}), (Rect{2, 1, 2, 2}));
    EXPECT_EQ(Intersection(rect, {4, 0, 1, 1}), Rect());
    EXPECT_TRUE(Contains(rect, Rect{1, 1, 1, 1}));
    // Containment is strict: a shared edge is enough to refuse.
    EXPECT_FALSE(Contains(rect, rect));
    // The area shrinks to the grid: 0.11 goes up to 0.2 and the right edge 1.11 goes down to 1.1.
    // The width is written as a difference to get the same float rounding.
    EXPECT_EQ(Floor(Rect{0.11f, 0.5f, 1, 1}, 1), (Rect{0.2f, 0.5f, 1.1f - 0.2f, 1}));

    const Vector3 corners[4] = {{1, 1, 0}, {1, 4, 0}, {3, 4, 0}, {3, 1, 0}};
    EXPECT_EQ(WithCorners(corners), (Rect{1, 1, 2, 3}));
    // Two corners have y = 4, above the upper edge at 3.
    EXPECT_FALSE(Contains(rect, corners));
}

} // namespace
} // namespace warren
