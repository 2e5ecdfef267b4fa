#include "engine/graphics/Triangulator.h"

#include <algorithm>
#include <numeric>

namespace warren {

namespace {

// Positive if the path from a over b to c turns left.
float Cross(Vector2 a, Vector2 b, Vector2 c) {
    return (b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x);
}

// Points on an edge count as inside.
bool InsideTriangle(Vector2 a, Vector2 b, Vector2 c, Vector2 point) {
    return Cross(b, c, point) >= 0 && Cross(c, a, point) >= 0 && Cross(a, b, point) >= 0;
}

} // namespace

float Triangulator::Area() const {
    float sum = 0;
    for (size_t i = 0; i < _points.size(); ++i) {
        const Vector2 p = _points[i == 0 ? _points.size() - 1 : i - 1];
        const Vector2 q = _points[i];
        sum += p.x * q.y - q.x * p.y;
    }
    return sum * 0.5f;
}

std::vector<int> Triangulator::Triangulate() const {
    std::vector<int> indices;
    if (_points.size() < 3)
        return indices;

    std::vector<int> corners(_points.size()); // the remaining corners, counter-clockwise
    std::iota(corners.begin(), corners.end(), 0);
    if (Area() <= 0)
        std::ranges::reverse(corners);

    size_t v = corners.size() - 1;
    size_t triesLeft = 2 * corners.size();
    while (corners.size() > 2) {
        if (triesLeft-- == 0)
            return indices;
        const size_t u = v < corners.size() ? v : 0;
        v = u + 1 < corners.size() ? u + 1 : 0;
        const size_t w = v + 1 < corners.size() ? v + 1 : 0;
        if (!Snip(u, v, w, corners))
            continue;
        indices.insert(indices.end(), {corners[u], corners[v], corners[w]});
        corners.erase(corners.begin() + static_cast<std::ptrdiff_t>(v));
        triesLeft = 2 * corners.size();
    }
    std::ranges::reverse(indices);
    return indices;
}

// Whether corner v can be cut off: it is convex, and no other corner lies in the triangle of u, v and w.
bool Triangulator::Snip(size_t u, size_t v, size_t w, const std::vector<int>& corners) const {
    const auto at = [&](size_t corner) { return _points[static_cast<size_t>(corners[corner])]; };
    if (Cross(at(u), at(v), at(w)) <= 0)
        return false;
    for (size_t p = 0; p < corners.size(); ++p) {
        if (p != u && p != v && p != w && InsideTriangle(at(u), at(v), at(w), at(p)))
            return false;
    }
    return true;
}

} // namespace warren
