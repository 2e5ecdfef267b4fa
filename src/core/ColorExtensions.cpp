#include "core/ColorExtensions.h"

#include "core/FloatExtensions.h"
#include "core/SharedRandom.h"

#include <algorithm>

namespace warren::ColorExtensions {

namespace {

constexpr std::string_view HexDigits = "0123456789ABCDEF";

int HexValue(char digit) {
    const char capital = digit >= 'a' && digit <= 'f' ? static_cast<char>(digit - 'a' + 'A') : digit;
    const size_t value = HexDigits.find(capital);
    return value == HexDigits.npos ? -1 : static_cast<int>(value);
}

} // namespace

Color RandomColor() {
    Color color;
    color.r = SharedRandom::Between(0, 1);
    color.g = SharedRandom::Between(0, 1);
    color.b = SharedRandom::Between(0, 1);
    return color;
}

Color FromHexString(std::string_view text) {
    constexpr Color Unreadable = {0, 0, 0, 0};
    if (text.starts_with('#'))
        text.remove_prefix(1);

    const bool isShort = text.size() == 3 || text.size() == 4;
    if (!isShort && text.size() != 6 && text.size() != 8)
        return Unreadable;

    float components[4] = {0, 0, 0, 1};
    const size_t width = isShort ? 1 : 2;
    for (size_t i = 0; i * width < text.size(); ++i) {
        const int high = HexValue(text[i * width]);
        const int low = HexValue(text[i * width + width - 1]);
        if (high < 0 || low < 0)
            return Unreadable;
        components[i] = static_cast<float>(high * 16 + low) / 255.0f;
    }
    return {components[0], components[1], components[2], components[3]};
}

std::string ToHexString(const Color& color) {
    std::string text;
    for (const float component : {color.r, color.g, color.b}) {
        const int byte = FloatExtensions::RoundToInt(std::clamp(component, 0.0f, 1.0f) * 255.0f);
        text += HexDigits[byte / 16];
        text += HexDigits[byte % 16];
    }
    return text;
}

bool IsTransparent(std::span<const Color> colors) {
    return std::ranges::all_of(colors, [](const Color& color) { return IsTransparent(color); });
}

} // namespace warren::ColorExtensions
