/*
 * Derives a mesh's normals and bounding box from its vertices and triangle indices. Neither
 * follows later changes of the geometry, so both have to be recalculated after one.
 */
#include "engine/graphics/Mesh.h"

#include <algorithm>
#include <cmath>

namespace warren {

namespace {

Vector3 Cross(Vector3 a, Vector3 b) {
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}

} // namespace

// The normal of a vertex is the average of its triangles' normals, weighted by their area.
void Mesh::RecalculateNormals() {
    normals.assign(vertices.size(), {});
    for (size_t i = 0; i + 2 < triangles.size(); i += 3) {
        const Vector3 a = vertices[static_cast<size_t>(triangles[i])];
        const Vector3 b = vertices[static_cast<size_t>(triangles[i + 1])];
        const Vector3 c = vertices[static_cast<size_t>(triangles[i + 2])];
        // The cross product is as long as twice the triangle's area, so adding it unscaled gives
        // the weighting.
        const Vector3 normal = Cross(b - a, c - a);
        for (size_t corner = i; corner < i + 3; ++corner) {
            Vector3& sum = normals[static_cast<size_t>(triangles[corner])];
            sum = sum + normal;
        }
    }
    for (Vector3& normal : normals) {
        const float length = std::sqrt(normal.x * normal.x + normal.y * normal.y + normal.z * normal.z);
        // A vertex without any triangle of nonzero area has a sum of zero and keeps it, since
        // scaling would give NaN.
        if (length > 0)
            normal = normal * (1 / length);
    }
}

void Mesh::RecalculateBounds() {
    // Starting from a real vertex keeps the origin out of a box that doesn't contain it.
    min = max = vertices.empty() ? Vector3{} : vertices.front();
    for (const Vector3& vertex : vertices) {
        min = {std::min(min.x, vertex.x), std::min(min.y, vertex.y), std::min(min.z, vertex.z)};
        max = {std::max(max.x, vertex.x), std::max(max.y, vertex.y), std::max(max.z, vertex.z)};
    }
}

} // namespace warren
