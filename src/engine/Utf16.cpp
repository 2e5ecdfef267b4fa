/*
 * Converts text between UTF-8 and UTF-16, putting U+FFFD in place of malformed input instead of
 * failing. ToUtf16 takes one code point after the other off the front with DecodeFirst, and
 * FromUtf16 joins surrogate pairs and writes through AppendUtf8.
 */
#include "engine/Utf16.h"

namespace warren {

namespace {

constexpr char32_t Replacement = 0xFFFD;

struct Decoded {
    char32_t codePoint;
    size_t length;
};

// The text must not be empty. A malformed sequence has the length 1, so that the caller drops a
// single byte and tries again at the next one.
Decoded DecodeFirst(std::string_view text) {
    const auto first = static_cast<unsigned char>(text[0]);
    if (first < 0x80)
        return {first, 1};

    const size_t length = first >= 0xF0 ? 4 : first >= 0xE0 ? 3 : 2;
    // 0x80 to 0xBF can only continue a sequence, 0xC0 and 0xC1 could only start needlessly long
    // ones, and bytes above 0xF4 would exceed U+10FFFF.
    if (first < 0xC2 || first > 0xF4 || text.size() < length)
        return {Replacement, 1};

    // Keeps the payload bits of the first byte: 0x0F for three bytes. E2 82 AC grows from 0x2 to
    // 0x82 and then to 0x20AC.
    char32_t codePoint = first & (0x7F >> length);
    for (size_t i = 1; i < length; ++i) {
        const auto next = static_cast<unsigned char>(text[i]);
        if ((next & 0xC0) != 0x80)
            return {Replacement, 1};
        codePoint = codePoint << 6 | (next & 0x3F);
    }

    // Indexed by length. A smaller code point would have fitted into fewer bytes, so E0 80 80 is
    // rejected.
    constexpr char32_t Smallest[] = {0, 0, 0x80, 0x800, 0x10000};
    const bool isSurrogate = codePoint >= 0xD800 && codePoint < 0xE000;
    if (codePoint < Smallest[length] || codePoint > 0x10FFFF || isSurrogate)
        return {Replacement, 1};
    return {codePoint, length};
}

void AppendUtf8(std::string& text, char32_t codePoint) {
    const auto append = [&text](char32_t byte) { text += static_cast<char>(byte); };
    if (codePoint < 0x80) {
        append(codePoint);
    } else if (codePoint < 0x800) {
        append(0xC0 | codePoint >> 6);
        append(0x80 | (codePoint & 0x3F));
    } else if (codePoint < 0x10000) {
        append(0xE0 | codePoint >> 12);
        append(0x80 | (codePoint >> 6 & 0x3F));
        append(0x80 | (codePoint & 0x3F));
    } else {
        append(0xF0 | codePoint >> 18);
        append(0x80 | (codePoint >> 12 & 0x3F));
        append(0x80 | (codePoint >> 6 & 0x3F));
        append(0x80 | (codePoint & 0x3F));
    }
}

} // namespace

std::u16string ToUtf16(std::string_view text) {
    std::u16string units;
    // Enough for any text, as no UTF-8 sequence becomes more units than it has bytes.
    units.reserve(text.size());
    while (!text.empty()) {
        const auto [codePoint, length] = DecodeFirst(text);
        text.remove_prefix(length);
        if (codePoint < 0x10000) {
            units += static_cast<char16_t>(codePoint);
        } else {
            // U+1F600 leaves 0xF600, whose upper bits 0x3D give D83D and whose lower ten bits
            // 0x200 give DE00.
            units += static_cast<char16_t>(0xD800 + ((codePoint - 0x10000) >> 10));
            units += static_cast<char16_t>(0xDC00 + ((codePoint - 0x10000) & 0x3FF));
        }
    }
    return units;
}

std::string FromUtf16(std::u16string_view units) {
    std::string text;
    text.reserve(units.size());
    for (size_t i = 0; i < units.size(); ++i) {
        const char16_t unit = units[i];
        const bool isHigh = unit >= 0xD800 && unit < 0xDC00;
        const bool isLow = unit >= 0xDC00 && unit < 0xE000;
        const bool isPair = isHigh && i + 1 < units.size() && units[i + 1] >= 0xDC00 && units[i + 1] < 0xE000;
        if (isPair) {
            AppendUtf8(text, 0x10000 + ((char32_t(unit) - 0xD800) << 10) + (units[i + 1] - 0xDC00));
            ++i;
        } else {
            AppendUtf8(text, isHigh || isLow ? Replacement : char32_t(unit));
        }
    }
    return text;
}

} // namespace warren
