/*
 * Turns a flat outline into a closed mesh: the triangulated front, a copy of it as the back, and
 * two triangles per edge as the sides.
 */
#include "engine/graphics/PolygonExtruder.h"

#include "engine/graphics/Triangulator.h"

#include <utility>

namespace warren::PolygonExtruder {

Mesh ExtrudePolygon(std::span<const Vector2> polygon, float depth) {
    const Triangulator triangulator(polygon);
    const std::vector<int> front = triangulator.Triangulate();
    const bool isClockwise = triangulator.Area() < 0;
    const int count = static_cast<int>(polygon.size());

    Mesh mesh;
    for (const float z : {-depth / 2, depth / 2}) {
        for (const Vector2 point : polygon)
            mesh.vertices.push_back({point.x, point.y, z});
    }

    mesh.triangles = front;
    // The back reuses the front's triangles in reverse order, so that it faces the other way. With
    // four points, 0, 1, 2 becomes 6, 5, 4.
    for (size_t i = 0; i + 2 < front.size(); i += 3)
        mesh.triangles.insert(mesh.triangles.end(), {count + front[i + 2], count + front[i + 1], count + front[i]});
    for (int i = 0; i < count; ++i) {
        int from = i;
        // The modulo joins the last point to the first.
        int to = (i + 1) % count;
        if (isClockwise)
            std::swap(from, to); // otherwise the sides would face inwards
        mesh.triangles.insert(mesh.triangles.end(), {from, to, count + from, to, count + to, count + from});
    }
    mesh.RecalculateNormals();
    mesh.RecalculateBounds();
    return mesh;
}

} // namespace warren::PolygonExtruder
