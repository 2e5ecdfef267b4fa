#pragma once

namespace warren {

// Straight (not premultiplied) components from 0 to 1.
struct Color {
    float r = 0;
    float g = 0;
    float b = 0;
    float a = 1;

    friend bool operator==(const Color&, const Color&) = default;
};

} // namespace warren
