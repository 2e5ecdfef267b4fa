/*
 * Makes random colours and converts colours from and to hexadecimal text.
 */
#include "core/ColorExtensions.h"

#include "core/FloatExtensions.h"
#include "core/SharedRandom.h"

#include <algorithm>

namespace warren::ColorExtensions {

namespace {

constexpr std::string_view HexDigits = "0123456789ABCDEF";

} // namespace

Color RandomColor() {
    Color color;
    color.r = SharedRandom::Between(0, 1);
    color.g = SharedRandom::Between(0, 1);
    color.b = SharedRandom::Between(0, 1);
    return color;
}

Color FromHexString(std::string_view text) {
    return ColorFromHex(text).value_or(Color{0, 0, 0, 0});
}

std::string ToHexString(const Color& color) {
    std::string text;
    for (const float component : {color.r, color.g, color.b}) {
        // Without the clamp, a component outside 0 to 1 could index past the digits. A component
        // of 0.2 becomes 51, which is 3 * 16 + 3 and gives "33".
        const int byte = FloatExtensions::RoundToInt(std::clamp(component, 0.0f, 1.0f) * 255.0f);
        text += HexDigits[byte / 16];
        text += HexDigits[byte % 16];
    }
    return text;
}

bool IsTransparent(std::span<const Color> colors) {
    // The lambda calls the overload for a single colour, which checks only alpha.
    return std::ranges::all_of(colors, [](const Color& color) { return IsTransparent(color); });
}

} // namespace warren::ColorExtensions
