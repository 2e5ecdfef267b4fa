#pragma once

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

    friend bool operator==(const IntRect&, const IntRect&) = default;
};

} // namespace warren
