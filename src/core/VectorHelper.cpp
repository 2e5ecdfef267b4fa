#include "core/VectorHelper.h"

#include "core/SharedRandom.h"

#include <algorithm>

namespace warren::VectorHelper {

namespace {

float Cross(Vector2 a, Vector2 b) {
    return a.y * b.x - a.x * b.y;
}

// Where the lines through two segments intersect. alpha / denominator is the position along the first segment, from 0
// at its start to 1 at its end; beta / denominator is the position along the second.
struct Crossing {
    float denominator;
    float alpha;
    float beta;

    Crossing(Vector2 p1, Vector2 p2, Vector2 p3, Vector2 p4) {
        const Vector2 a = p2 - p1;
        const Vector2 b = p3 - p4;
        const Vector2 c = p1 - p3;
        denominator = Cross(a, b);
        alpha = Cross(b, c);
        beta = Cross(c, a);
    }

    bool IsOnBothSegments() const {
        if (denominator > 0)
            return alpha >= 0 && alpha <= denominator && beta >= 0 && beta <= denominator;
        return denominator < 0 && alpha <= 0 && alpha >= denominator && beta <= 0 && beta >= denominator;
    }
};

bool Overlap(float a1, float a2, float b1, float b2) {
    return std::max(a1, a2) >= std::min(b1, b2) && std::max(b1, b2) >= std::min(a1, a2);
}

} // namespace

Vector2 RandomBetween(Vector2 from, Vector2 to) {
    const float x = SharedRandom::Between(from.x, to.x);
    const float y = SharedRandom::Between(from.y, to.y);
    return {x, y};
}

bool LineSegmentIntersection(Vector2 p1, Vector2 p2, Vector2 p3, Vector2 p4) {
    return Crossing(p1, p2, p3, p4).IsOnBothSegments();
}

std::optional<Vector2> GetLineIntersection(Vector2 p1, Vector2 p2, Vector2 p3, Vector2 p4) {
    // Because of rounding errors, segments can seem to cross although their bounding boxes don't overlap.
    if (!Overlap(p1.x, p2.x, p3.x, p4.x) || !Overlap(p1.y, p2.y, p3.y, p4.y))
        return {};

    const Crossing crossing(p1, p2, p3, p4);
    if (!crossing.IsOnBothSegments())
        return {};

    const Vector2 way = p2 - p1;
    return Vector2{p1.x + way.x * crossing.alpha / crossing.denominator,
                   p1.y + way.y * crossing.alpha / crossing.denominator};
}

bool GetRaysIntersect(Vector2 originA, Vector2 directionA, Vector2 originB, Vector2 directionB) {
    const float denominator = Cross(directionA, directionB);
    if (denominator == 0)
        return false;

    const Vector2 between = originB - originA;
    const float wayA = Cross(between, directionB) / denominator;
    const float wayB = Cross(between, directionA) / denominator;
    return wayA > 0 && wayB > 0;
}

} // namespace warren::VectorHelper
