#pragma once

#include "engine/Color.h"

#include <optional>
#include <span>
#include <string>
#include <string_view>

namespace warren::ColorExtensions {

Color RandomColor();

// Parses RGB, RGBA, RRGGBB or RRGGBBAA, with or without "#". Returns transparent black for anything else.
Color FromHexString(std::string_view text);

// Returns RRGGBB, without "#" and alpha.
std::string ToHexString(const Color& color);

// The colour with the given components replaced.
inline Color With(Color color, std::optional<float> r, std::optional<float> g, std::optional<float> b,
                  std::optional<float> a) {
    return {r.value_or(color.r), g.value_or(color.g), b.value_or(color.b), a.value_or(color.a)};
}

inline bool IsTransparent(const Color& color) {
    return color.a == 0;
}

// Whether all colours are transparent. True for an empty list.
bool IsTransparent(std::span<const Color> colors);

} // namespace warren::ColorExtensions
