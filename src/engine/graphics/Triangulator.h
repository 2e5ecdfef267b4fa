#pragma once

#include "engine/Vector.h"

#include <span>
#include <vector>

namespace warren {

// Triangulates a polygon by cutting off one corner after the other.
class Triangulator {
public:
    explicit Triangulator(std::span<const Vector2> points) : _points(points.begin(), points.end()) {}

    // Three indices per triangle, in clockwise order. For a polygon that crosses itself, returns only the triangles
    // found so far, in counter-clockwise order.
    std::vector<int> Triangulate() const;

    // Negative if the points are in clockwise order.
    float Area() const;

private:
    bool Snip(size_t u, size_t v, size_t w, const std::vector<int>& corners) const;

    std::vector<Vector2> _points;
};

} // namespace warren
