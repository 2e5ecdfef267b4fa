#include "core/StringExtensions.h"

#include "engine/DataFolder.h"
#include "engine/Utf16.h"

#include <openssl/evp.h>
#include <openssl/hmac.h>
#include <openssl/rand.h>
#include <unicode/locid.h>
#include <unicode/uchar.h>
#include <unicode/unistr.h>

#include <algorithm>
#include <charconv>
#include <stdexcept>

namespace warren::StringExtensions {

namespace {

bool IsSurrogate(char16_t unit) {
    return unit >= 0xD800 && unit < 0xE000;
}

// Letters, digits and underscores of any script.
bool IsWordUnit(char16_t unit) {
    constexpr uint32_t WordCategories = U_GC_L_MASK | U_GC_MN_MASK | U_GC_ND_MASK | U_GC_PC_MASK;
    return !IsSurrogate(unit) && U_GET_GC_MASK(unit) & WordCategories;
}

std::string ToBase64(const unsigned char* bytes, unsigned length) {
    std::string text(4 * ((length + 2) / 3) + 1, '\0'); // the encoder ends with a 0
    const int written = EVP_EncodeBlock(reinterpret_cast<unsigned char*>(text.data()), bytes, static_cast<int>(length));
    text.resize(written);
    return text;
}

} // namespace

std::string Bracketed(std::string_view text) {
    return "[" + std::string(text) + "]";
}

std::string Colored(std::string_view text, std::string_view color) {
    return "<color=#" + Remove(color, "#") + ">" + std::string(text) + "</color>";
}

std::string StripColor(std::string_view text) {
    std::string plain;
    while (!text.empty()) {
        const size_t start = text.find('<');
        const size_t end = start == text.npos ? text.npos : text.find('>', start);
        if (end == text.npos)
            break;
        plain += text.substr(0, start);
        text.remove_prefix(end + 1);
    }
    return plain += text;
}

std::string Truncate(std::string_view text, size_t maxLength, bool includeEllipses) {
    if (text.size() <= maxLength) // no character has more units than bytes
        return std::string(text);

    std::u16string units = ToUtf16(text);
    if (units.size() <= maxLength)
        return std::string(text);

    const bool cutsPair = maxLength > 0 && IsSurrogate(units[maxLength]) && units[maxLength] >= 0xDC00;
    units.resize(cutsPair ? maxLength - 1 : maxLength);
    return FromUtf16(units) + (includeEllipses ? "..." : "");
}

std::string Remove(std::string_view text, std::string_view part) {
    std::string rest;
    while (!part.empty()) {
        const size_t found = text.find(part);
        if (found == text.npos)
            break;
        rest += text.substr(0, found);
        text.remove_prefix(found + part.size());
    }
    return rest += text;
}

std::string ToSnakeCase(std::string_view text) {
    const std::u16string units = ToUtf16(text);
    std::u16string snake;
    for (size_t i = 0; i < units.size(); ++i) {
        snake += units[i] == ' ' ? u'_' : units[i];
        const bool isBeforeCapital = i + 1 < units.size() && units[i + 1] >= 'A' && units[i + 1] <= 'Z';
        if (isBeforeCapital && IsWordUnit(units[i])) {
            // The capital is taken along, so it does not get a second "_" behind it.
            snake += u'_';
            snake += units[++i];
        }
    }
    return ToLower(FromUtf16(snake));
}

std::string ToLower(std::string_view text) {
    std::string lower;
    icu::UnicodeString::fromUTF8({text.data(), static_cast<int32_t>(text.size())})
        .toLower(icu::Locale::getRoot())
        .toUTF8String(lower);
    return lower;
}

std::string FirstLetterToUpper(std::string_view text) {
    std::u16string units = ToUtf16(text);
    if (!units.empty() && !IsSurrogate(units[0]))
        units[0] = static_cast<char16_t>(u_toupper(units[0]));
    return FromUtf16(units);
}

std::string ToUpperFirstLetter(std::string_view text) {
    return FirstLetterToUpper(ToLower(text));
}

bool IsValidEmail(std::string_view text) {
    const auto contains = [text](char wanted) { return text.find(wanted) != text.npos; };
    return contains('.') && contains('@') && ToUtf16(text).size() > 4 && !ContainsWhitespace(text);
}

bool ContainsWhitespace(std::string_view text) {
    return std::ranges::any_of(ToUtf16(text), [](char16_t unit) { return u_isUWhiteSpace(unit); });
}

std::string Trim(std::string_view text) {
    constexpr std::string_view Blanks = " \t\r\n\v\f";
    const size_t first = text.find_first_not_of(Blanks);
    if (first == text.npos)
        return {};
    return std::string(text.substr(first, text.find_last_not_of(Blanks) - first + 1));
}

std::string TrimEmojis(std::string_view text) {
    std::u16string units = ToUtf16(text);
    std::erase_if(units, IsSurrogate);
    return FromUtf16(units);
}

Host ParseHost(std::string_view text, int defaultPort) {
    const size_t colon = text.find(':');
    if (colon == text.npos || text.find(':', colon + 1) != text.npos)
        return {std::string(text), defaultPort};

    const std::string_view digits = text.substr(colon + 1);
    int port = 0;
    const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), port);
    const bool isNumber = error == std::errc() && end == digits.data() + digits.size();
    return {std::string(text.substr(0, colon)), isNumber ? port : 0};
}

std::string ToSHA256(std::string_view text, std::string_view key) {
    unsigned char digest[EVP_MAX_MD_SIZE];
    unsigned length = 0;
    const auto* bytes = reinterpret_cast<const unsigned char*>(text.data());
    if (!HMAC(EVP_sha256(), key.data(), static_cast<int>(key.size()), bytes, text.size(), digest, &length))
        throw std::runtime_error("SHA-256 is not available");
    return ToBase64(digest, length);
}

std::string ToMD5(std::string_view text) {
    unsigned char digest[EVP_MAX_MD_SIZE];
    unsigned length = 0;
    if (!EVP_Digest(text.data(), text.size(), digest, &length, EVP_md5(), nullptr))
        throw std::runtime_error("MD5 is not available");
    return ToBase64(digest, length);
}

std::string ShortenPersistentDataPath(std::string_view text) {
    const std::string folder = DataFolder::Path().string();
    std::string shortened;
    for (size_t found; (found = text.find(folder)) != text.npos; text.remove_prefix(found + folder.size())) {
        shortened += text.substr(0, found);
        shortened += "data:/";
    }
    return shortened += text;
}

std::string RandomAlphaNumericString(int length, Random& random) {
    std::string text;
    for (int i = 0; i < length; ++i)
        text += AlphaNumerics[random.Next(static_cast<int32_t>(AlphaNumerics.size()))];
    return text;
}

std::string RandomAlphaNumericString(int length) {
    // The highest bytes would make the first characters likelier; they are drawn again.
    constexpr size_t Fair = 256 / AlphaNumerics.size() * AlphaNumerics.size();
    std::string text;
    while (text.size() < static_cast<size_t>(length)) {
        unsigned char byte;
        if (RAND_bytes(&byte, 1) != 1)
            throw std::runtime_error("The system gives no random numbers");
        if (byte < Fair)
            text += AlphaNumerics[byte % AlphaNumerics.size()];
    }
    return text;
}

} // namespace warren::StringExtensions
