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
    Vector2 Center() const {
        return {static_cast<float>(x) + static_cast<float>(width) / 2,
                static_cast<float>(y) + static_cast<float>(height) / 2};
    }

    friend bool operator==(const IntRect&, const IntRect&) = default;
};

} // namespace warren
