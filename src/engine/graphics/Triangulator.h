#pragma once

#include "engine/Vector.h"

#include <span>
#include <vector>

namespace warren {

// Cuts a polygon into triangles, ear by ear.
class Triangulator {
public:
    explicit Triangulator(std::span<const Vector2> points) : _points(points.begin(), points.end()) {}

    // Three indices for each triangle, clockwise whichever way the points run. A polygon that crosses itself gives only
    // the triangles that were found, counter-clockwise.
    std::vector<int> Triangulate() const;

    // Negative when the points run clockwise.
    float Area() const;

private:
    bool Snip(size_t u, size_t v, size_t w, const std::vector<int>& corners) const;

    std::vector<Vector2> _points;
};

} // namespace warren
