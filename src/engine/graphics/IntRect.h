#pragma once

#include "engine/Vector.h"

#include <string>

namespace warren {

// A rectangle of whole pixels, y growing downwards. The right and the lower edge lie outside.
struct IntRect {
    int x = 0;
    int y = 0;
    int width = 0;
    int height = 0;
    std::string id; // of what lies there; may be empty

    int Right() const { return x + width; }
    int Bottom() const { return y + height; }
    // The corner of a pixel, also where the middle lies within one.
    Vector2 Center() const {
        const int column = x + width / 2;
        const int row = y + height / 2;
        return {static_cast<float>(column), static_cast<float>(row)};
    }

    friend bool operator==(const IntRect&, const IntRect&) = default;
};

} // namespace warren
