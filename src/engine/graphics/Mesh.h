#pragma once

#include "engine/Vector.h"

#include <vector>

namespace warren {

// A triangle mesh. Seen from outside, the corners of each triangle are in clockwise order.
struct Mesh {
    std::vector<Vector3> vertices;
    std::vector<int> triangles; // indices into `vertices`, three per triangle
    std::vector<Vector3> normals;

    // The bounding box.
    Vector3 min;
    Vector3 max;

    void RecalculateNormals();
    void RecalculateBounds();
};

} // namespace warren
