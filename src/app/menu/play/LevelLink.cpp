/*
 * Extracts a six-character sharing token from pasted text and returns it in upper case, or nothing
 * if the text doesn't fit.
 */
#include "app/menu/play/LevelLink.h"

#include <algorithm>
#include <cctype>

namespace warren::LevelLink {

namespace {

constexpr size_t TokenLength = 6;

// Takes an unsigned char, because std::isalnum() is undefined for negative values.
bool IsInToken(unsigned char character) {
    return std::isalnum(character);
}

} // namespace

// Ignores whitespace around the token, and the rest of a web address after it.
std::optional<std::string> ReadSharingToken(std::string_view text) {
    // Cuts everything up to and including the marker, so "/l/ab12cd?x=1" leaves "ab12cd?x=1".
    for (const std::string_view place : {"/l/", "://play/"}) {
        if (const size_t found = text.find(place); found != text.npos)
            text.remove_prefix(found + place.size());
    }
    const auto begin = std::ranges::find_if_not(text, [](unsigned char character) { return std::isspace(character); });
    const auto end = std::find_if_not(begin, text.end(), IsInToken);
    // The token must end here: "ab12cd/" gives "AB12CD", but "ab12cd-x" and the seven characters
    // of "ab12cde" give nothing.
    const bool isLast = end == text.end() || std::isspace(static_cast<unsigned char>(*end)) || *end == '/' ||
                        *end == '?' || *end == '#';
    if (end - begin != TokenLength || !isLast)
        return std::nullopt;
    std::string token(begin, end);
    std::ranges::transform(token, token.begin(), [](unsigned char character) { return std::toupper(character); });
    return token;
}

} // namespace warren::LevelLink
