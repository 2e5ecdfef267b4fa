#pragma once

namespace warren {

// Straight (not premultiplied) components from 0 to 1.
struct Color {
    float r = 0;
    float g = 0;
    float b = 0;
    float a = 1;

    friend bool operator==(const Color&, const Color&) = default;
    friend Color operator*(Color one, Color other) {
        return {one.r * other.r, one.g * other.g, one.b * other.b, one.a * other.a};
    }
};

} // namespace warren
