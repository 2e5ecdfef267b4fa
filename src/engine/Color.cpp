/*
 * Turns hexadecimal colour text into a Color by reading one or two digits for each component;
 * alpha stays 1 without digits of its own.
 */
#include "engine/Color.h"

#include <charconv>
#include <cstdint>

namespace warren {

std::optional<Color> ColorFromHex(std::string_view text) {
    const std::string_view digits = text.substr(text.starts_with('#') ? 1 : 0);
    const bool isShort = digits.size() == 3 || digits.size() == 4;
    if (!isShort && digits.size() != 6 && digits.size() != 8)
        return std::nullopt;

    float components[4] = {0, 0, 0, 1};
    const size_t width = isShort ? 1 : 2;
    for (size_t i = 0; i * width < digits.size(); ++i) {
        const char* begin = digits.data() + i * width;
        uint8_t value = 0;
        const auto [end, error] = std::from_chars(begin, begin + width, value, 16);
        // Parsing stops at the first character that isn't a hexadecimal digit, so "1g" yields 1
        // but fails the test of `end`.
        if (error != std::errc() || end != begin + width)
            return std::nullopt;
        // 17 doubles a digit: 8 becomes 136, which is 0x88.
        components[i] = static_cast<float>(isShort ? value * 17 : value) / 255;
    }
    return Color{components[0], components[1], components[2], components[3]};
}

} // namespace warren
