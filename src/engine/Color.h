#pragma once

#include <optional>
#include <string_view>

namespace warren {

// Components from 0 to 1, not premultiplied by alpha.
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

inline constexpr Color White{1, 1, 1, 1};

// Linear interpolation: 0 gives the first colour, 1 the second.
constexpr Color Mix(Color one, Color other, float share) {
    const auto mix = [share](float a, float b) { return a + (b - a) * share; };
    return {mix(one.r, other.r), mix(one.g, other.g), mix(one.b, other.b), mix(one.a, other.a)};
}

// Parses RGB, RGBA, RRGGBB or RRGGBBAA, with or without "#". Empty for anything else.
std::optional<Color> ColorFromHex(std::string_view text);

} // namespace warren
