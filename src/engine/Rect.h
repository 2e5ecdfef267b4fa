#pragma once

#include "engine/Vector.h"

namespace warren {

struct Rect {
    float x = 0;
    float y = 0;
    float width = 0;
    float height = 0;

    float XMax() const { return x + width; }
    float YMax() const { return y + height; }

    // The left and the lower edge count as inside, the right and the upper one as outside.
    bool Contains(Vector2 point) const { return point.x >= x && point.x < XMax() && point.y >= y && point.y < YMax(); }

    friend bool operator==(const Rect&, const Rect&) = default;
};

} // namespace warren
