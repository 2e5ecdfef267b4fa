#pragma once

#include "engine/Vector.h"

#include <string>

namespace warren {

// A rectangle of whole pixels. y grows downwards; the right and the lower edge are outside.
struct IntRect {
    int x = 0;
    int y = 0;
    int width = 0;
    int height = 0;
    std::string id; // name of the picture in this area; may be empty

    int Right() const { return x + width; }
    int Bottom() const { return y + height; }
    // The centre, rounded down to whole pixels.
    Vector2 Center() const {
        const int column = x + width / 2;
        const int row = y + height / 2;
        return {static_cast<float>(column), static_cast<float>(row)};
    }

    friend bool operator==(const IntRect&, const IntRect&) = default;
};

} // namespace warren
