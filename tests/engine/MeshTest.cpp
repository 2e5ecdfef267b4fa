/*
 * Checks the index lists, winding and covered area that the triangulator gives, then the bodies
 * that the extruder makes from the same unit square. The square is used in both directions, since
 * the winding of the input must not change that of the result.
 */
#include "engine/graphics/PolygonExtruder.h"
#include "engine/graphics/Triangulator.h"

#include <algorithm>
#include <gtest/gtest.h>

namespace warren {
namespace {

const std::vector<Vector2> Square = {{0, 0}, {1, 0}, {1, 1}, {0, 1}};

std::vector<Vector2> Reversed(std::vector<Vector2> points) {
    std::ranges::reverse(points);
    return points;
}

TEST(Triangulator, GivesClockwiseTriangles) {
    EXPECT_EQ(Triangulator(Square).Triangulate(), (std::vector<int>{3, 2, 1, 1, 0, 3}));
    EXPECT_EQ(Triangulator(Reversed(Square)).Triangulate(), (std::vector<int>{0, 1, 2, 2, 3, 0}));
    EXPECT_TRUE(Triangulator(std::vector<Vector2>{{0, 0}, {1, 0}}).Triangulate().empty());
    EXPECT_TRUE(Triangulator(std::vector<Vector2>{{0, 0}, {1, 0}, {2, 0}}).Triangulate().empty())
        << "points on one line must give no triangles";
}

TEST(Triangulator, CoversHollowShapes) {
    const std::vector<Vector2> arrow = {{0, 0}, {4, 0}, {4, 4}, {2, 1}, {0, 4}};
    const std::vector<int> triangles = Triangulator(arrow).Triangulate();
    // Five corners give 5 - 2 = 3 triangles with 3 indices each.
    ASSERT_EQ(triangles.size(), 9);
    float area = 0;
    for (size_t i = 0; i < triangles.size(); i += 3) {
        const auto corner = [&](size_t index) { return arrow[static_cast<size_t>(triangles[i + index])]; };
        const float part = Triangulator(std::vector<Vector2>{corner(0), corner(1), corner(2)}).Area();
        EXPECT_LT(part, 0);
        area += part;
    }
    // The arrow runs counter-clockwise around an area of 10, while its triangles are clockwise and
    // count negative. A gap or an overlap would change the sum.
    EXPECT_FLOAT_EQ(area, -Triangulator(arrow).Area());
}

// All normals must point outwards, whether the polygon is clockwise or counter-clockwise.
TEST(PolygonExtruder, MakesClosedBodies) {
    for (const auto& polygon : {Square, Reversed(Square)}) {
        const Mesh mesh = PolygonExtruder::ExtrudePolygon(polygon, 2);
        ASSERT_EQ(mesh.vertices.size(), 8);
        // Two triangles for each of the two caps and four sides make 12, with 36 indices.
        EXPECT_EQ(mesh.triangles.size(), 36);
        EXPECT_EQ(mesh.min, (Vector3{0, 0, -1}));
        EXPECT_EQ(mesh.max, (Vector3{1, 1, 1}));
        for (size_t i = 0; i < mesh.vertices.size(); ++i) {
            // The depth of 2 is centred on z = 0, so this points from the body's centre to the
            // corner.
            const Vector3 out = mesh.vertices[i] - Vector3{0.5f, 0.5f, 0};
            EXPECT_GT(out.x * mesh.normals[i].x, 0);
            EXPECT_GT(out.y * mesh.normals[i].y, 0);
            EXPECT_GT(out.z * mesh.normals[i].z, 0);
        }
    }
}

} // namespace
} // namespace warren
