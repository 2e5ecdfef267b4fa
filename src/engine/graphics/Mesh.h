#pragma once

#include "engine/Vector.h"

#include <vector>

namespace warren {

// A body of triangles; seen from outside their corners run clockwise.
struct Mesh {
    std::vector<Vector3> vertices;
    std::vector<int> triangles; // three vertices each
    std::vector<Vector3> normals;

    // The box around it.
    Vector3 min;
    Vector3 max;

    void RecalculateNormals();
    void RecalculateBounds();
};

} // namespace warren
