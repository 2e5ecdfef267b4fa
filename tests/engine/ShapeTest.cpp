/*
 * Checks three questions about boxes and circles: whether two of them overlap, whether a point
 * lies within one, and how far along a segment it is entered. The rules at the border differ.
 * Shapes that merely touch do not overlap, but a point on the border is contained. Tables of cases
 * hold the expected answers, and a loop runs them.
 */
#include "engine/Shape.h"

#include <gtest/gtest.h>

namespace warren {
namespace {

TEST(Shape, AreasOverlapOnlyWhenTheyShareMoreThanAnEdge) {
    // The arguments are centre and full size, so this tile spans 2 to 3 on both axes. Moved by 1,
    // it shares just the edge at x = 3.
    const Shape tile = Shape::Box({2.5f, 2.5f}, {1, 1});
    // The circles near the corner (3, 3) show that its true distance counts, not the bounds: from
    // (3.4, 3.4) it is 0.57, beyond the radius of 0.5, and from (3.3, 3.3) it is 0.42.
    const struct {
        const char* what;
        Shape a, b;
        bool overlap;
    } cases[] = {
        {"neighbouring tiles", tile, tile.MovedBy({1, 0}), false},
        {"neighbours that moved on, where single precision rounds", tile.MovedBy({0.8f, 0}), tile.MovedBy({1.8f, 0}),
         false},
        {"tiles that share a ten-thousandth", tile, tile.MovedBy({0.9999f, 0}), true},
        {"touching circles", Shape::Circle({1, 1}, 0.3f), Shape::Circle({1.7f, 1}, 0.4f), false},
        {"crossing circles", Shape::Circle({1, 1}, 0.3f), Shape::Circle({1.4f, 1.4f}, 0.3f), true},
        {"circles whose bounds overlap", Shape::Circle({1, 1}, 0.3f), Shape::Circle({1.5f, 1.5f}, 0.3f), false},
        {"circle against a side", tile, Shape::Circle({3.4f, 2.9f}, 0.4f), false},
        {"circle over a side", tile, Shape::Circle({3.4f, 2.9f}, 0.5f), true},
        {"circle beside a corner", tile, Shape::Circle({3.4f, 3.4f}, 0.5f), false},
        {"circle over a corner", tile, Shape::Circle({3.3f, 3.3f}, 0.5f), true},
        {"circle in a box", tile, Shape::Circle({2.4f, 2.6f}, 0.1f), true},
        {"box in a circle", Shape::Circle({2.5f, 2.5f}, 3), tile, true},
    };
    for (const auto& [what, a, b, overlap] : cases) {
        EXPECT_EQ(Overlaps(a, b), overlap) << what;
        EXPECT_EQ(Overlaps(b, a), overlap) << what << ", the other way round";
    }
}

TEST(Shape, PointOnAnEdgeIsContained) {
    const Shape tile = Shape::Box({2.5f, 2.5f}, {1, 1});
    EXPECT_TRUE(Contains(tile, {3, 2.5f}));
    EXPECT_TRUE(Contains(tile.MovedBy({1, 0}), {3, 2.5f}));
    EXPECT_FALSE(Contains(tile, {3.0001f, 2.5f}));
    EXPECT_TRUE(Contains(Shape::Circle({1, 1}, 0.5f), {1, 1.5f}));
    // The point is within the circle's bounds, but 0.57 from its centre.
    EXPECT_FALSE(Contains(Shape::Circle({1, 1}, 0.5f), {1.4f, 1.4f}));
}

TEST(Shape, SegmentIntersectionIsWhereItEnters) {
    const Shape circle = Shape::Circle({2, 0}, 0.5f);
    const Shape box = Shape::Box({2, 0}, {1, 2});
    const struct {
        const char* what;
        Shape shape;
        Vector2 from, to;
        // For example, the circle begins at x = 1.5, which is 0.375 of the way from 0 to 4. A
        // segment that starts inside gives 0.
        float fraction; // negative if there is no hit
    } cases[] = {
        {"through a circle", circle, {0, 0}, {4, 0}, 0.375f},
        {"backwards through a circle", circle, {4, 0}, {0, 0}, 0.375f},
        {"from within a circle", circle, {2, 0.2f}, {9, 9}, 0},
        {"short of a circle", circle, {0, 0}, {1.4f, 0}, -1},
        {"away from a circle", circle, {1, 0}, {0, 0}, -1},
        {"past a circle", circle, {0, 0.6f}, {4, 0.6f}, -1},
        {"through a box", box, {0, 0}, {3, 0}, 0.5f},
        {"slanting into a box", box, {0, 2}, {4, -2}, 0.375f},
        {"along an edge", box, {2.5f, -4}, {2.5f, 4}, 0.375f},
        {"past a corner", box, {0, 1.5f}, {2, 3}, -1},
        {"short of a box", box, {0, 0}, {1.4f, 0}, -1},
        {"a point in a box", box, {2, 0.5f}, {2, 0.5f}, 0},
        {"a point outside a circle", circle, {1, 1}, {1, 1}, -1},
    };
    for (const auto& [what, shape, from, to, fraction] : cases)
        EXPECT_NEAR(Intersection(shape, from, to).value_or(-1), fraction, 0.0001f) << what;
}

} // namespace
} // namespace warren
