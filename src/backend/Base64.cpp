/*
 * Converts bytes to Base64 and back, three bytes to four digits at a time, by shifting them
 * through one integer. Encoding looks digits up in `Digits`; decoding uses the reverse table,
 * which is built from it at compile time and also marks white space and foreign characters.
 */
#include "backend/Base64.h"

#include <algorithm>
#include <array>
#include <cstdint>

namespace warren::Base64 {

namespace {

constexpr std::string_view Digits = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
constexpr int8_t Space = -1;
constexpr int8_t Foreign = -2;

constexpr std::array<int8_t, 256> MakeValues() {
    std::array<int8_t, 256> values{};
    values.fill(Foreign);
    for (size_t i = 0; i < Digits.size(); ++i)
        values[static_cast<uint8_t>(Digits[i])] = static_cast<int8_t>(i);
    for (const char c : {' ', '\t', '\r', '\n'})
        values[static_cast<uint8_t>(c)] = Space;
    return values;
}

constexpr std::array<int8_t, 256> Values = MakeValues();

} // namespace

std::string Encode(std::string_view bytes) {
    // The text starts as all "=", so unused places at the end are already filled. 4 bytes give (4
    // + 2) / 3 * 4 = 8 characters; the last group writes two digits and leaves "==".
    std::string text((bytes.size() + 2) / 3 * 4, '=');
    char* to = text.data();
    for (size_t i = 0; i < bytes.size(); i += 3) {
        const size_t count = std::min<size_t>(3, bytes.size() - i);
        uint32_t group = 0;
        for (size_t j = 0; j < 3; ++j)
            group = group << 8 | (j < count ? static_cast<uint8_t>(bytes[i + j]) : 0);
        for (size_t j = 0; j <= count; ++j)
            to[j] = Digits[group >> (18 - 6 * j) & 63];
        to += 4;
    }
    return text;
}

std::optional<std::string> Decode(std::string_view text) {
    std::string bytes;
    bytes.reserve(text.size() / 4 * 3);
    uint32_t group = 0;
    int digits = 0;
    int fill = 0;
    for (const char c : text) {
        const int8_t value = Values[static_cast<uint8_t>(c)];
        if (value == Space)
            continue;
        // Must come before the test for foreign characters, because "=" isn't in `Digits` either.
        if (c == '=') {
            ++fill;
            continue;
        }
        if (value == Foreign || fill > 0)
            return std::nullopt;
        group = group << 6 | static_cast<uint32_t>(value);
        if (++digits % 4 == 0) {
            bytes += static_cast<char>(group >> 16);
            bytes += static_cast<char>(group >> 8);
            bytes += static_cast<char>(group);
        }
    }
    const int rest = digits % 4;
    // One digit holds only 6 bits, too few for a byte. Two digits need "==", three need "=", and
    // complete groups need none.
    if (rest == 1 || fill != (4 - rest) % 4)
        return std::nullopt;
    if (rest >= 2)
        bytes += static_cast<char>(group >> (rest == 2 ? 4 : 10));
    if (rest == 3)
        bytes += static_cast<char>(group >> 2);
    return bytes;
}

} // namespace warren::Base64
