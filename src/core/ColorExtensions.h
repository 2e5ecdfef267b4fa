#pragma once

#include "engine/Color.h"

#include <span>
#include <string>
#include <string_view>

namespace warren::ColorExtensions {

Color RandomColor();

// RGB, RGBA, RRGGBB or RRGGBBAA, with or without "#"; anything else gives transparent black.
Color FromHexString(std::string_view text);

// RRGGBB, without "#" and without alpha.
std::string ToHexString(const Color& color);

inline bool IsTransparent(const Color& color) {
    return color.a == 0;
}

// True when there are none.
bool IsTransparent(std::span<const Color> colors);

} // namespace warren::ColorExtensions
