/*
 * Formats, checks, shortens and hashes strings, and creates random ones. Text comes in and goes
 * out as UTF-8, but functions that count or change single characters convert it to UTF-16 in
 * between, so their lengths are in UTF-16 units and a character above U+FFFF takes two. Such a
 * pair must not be split, which is why several functions ask `IsSurrogate`. Both hashes share
 * `ToBase64`, and both path functions share `Replace`.
 */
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
#include <cstdlib>
#include <iterator>
#include <nlohmann/json.hpp>
#include <regex>
#include <stdexcept>

namespace warren::StringExtensions {

namespace {

bool IsSurrogate(char16_t unit) {
    return unit >= 0xD800 && unit < 0xE000;
}

// `part` must not be empty, because it would be found at position 0 again and again. Inserted text
// isn't searched, so `by` may contain `part`.
std::string Replace(std::string_view text, std::string_view part, std::string_view by) {
    std::string replaced;
    for (size_t found; (found = text.find(part)) != text.npos; text.remove_prefix(found + part.size())) {
        replaced += text.substr(0, found);
        replaced += by;
    }
    return replaced += text;
}

// Letters, digits and underscores of any script.
bool IsWordUnit(char16_t unit) {
    constexpr uint32_t WordCategories = U_GC_L_MASK | U_GC_MN_MASK | U_GC_ND_MASK | U_GC_PC_MASK;
    return !IsSurrogate(unit) && U_GET_GC_MASK(unit) & WordCategories;
}

std::string ToBase64(const unsigned char* bytes, unsigned length) {
    // Every 3 bytes, or the rest of them, become 4 characters: 32 bytes need 4 * 11 = 44, plus the
    // 0 that `resize` cuts off again.
    std::string text(4 * ((length + 2) / 3) + 1, '\0'); // one byte more, because the encoder appends a 0
    const int written = EVP_EncodeBlock(reinterpret_cast<unsigned char*>(text.data()), bytes, static_cast<int>(length));
    text.resize(written);
    return text;
}

} // namespace

std::string Bracketed(std::string_view text) {
    return "[" + std::string(text) + "]";
}

std::string Colored(std::string_view text, std::string_view color) {
    // The color may come with or without "#", since `Remove` takes it out before one is added.
    return "<color=#" + Remove(color, "#") + ">" + std::string(text) + "</color>";
}

// Removes everything from a "<" to the next ">", whatever the tag is. A "<" that is never closed
// stays, along with the text after it.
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
    if (text.size() <= maxLength) // short enough, because UTF-16 never has more units than UTF-8 has bytes
        return std::string(text);

    std::u16string units = ToUtf16(text);
    if (units.size() <= maxLength)
        return std::string(text);

    // True if the first unit to be dropped is the second half of a pair. Its first half is then
    // dropped too, since it means nothing alone: an emoji cut to length 1 leaves no unit.
    const bool cutsPair = maxLength > 0 && IsSurrogate(units[maxLength]) && units[maxLength] >= 0xDC00;
    units.resize(cutsPair ? maxLength - 1 : maxLength);
    // The dots come on top of `maxLength`, so the result can be three units longer.
    return FromUtf16(units) + (includeEllipses ? "..." : "");
}

// Goes through the text once. Parts that only form by the removal stay: "aabb" without "ab" is
// "ab". An empty `part` changes nothing.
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

// Puts "_" before a capital letter from A to Z that follows a word character: "HelloWorld" becomes
// "hello_world". In "Hello World" the space itself turns into "_", and as a space is no word
// character, no second one is added. "ABCd" becomes "a_bcd".
std::string ToSnakeCase(std::string_view text) {
    const std::u16string units = ToUtf16(text);
    std::u16string snake;
    for (size_t i = 0; i < units.size(); ++i) {
        snake += units[i] == ' ' ? u'_' : units[i];
        const bool isBeforeCapital = i + 1 < units.size() && units[i + 1] >= 'A' && units[i + 1] <= 'Z';
        if (isBeforeCapital && IsWordUnit(units[i])) {
            // Copies the capital letter here, so that no "_" is added between it and the next one.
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
    // Half a pair can't be converted alone, so a text that starts with a character above U+FFFF
    // stays as it is.
    if (!units.empty() && !IsSurrogate(units[0]))
        units[0] = static_cast<char16_t>(u_toupper(units[0]));
    return FromUtf16(units);
}

std::string ToUpperFirstLetter(std::string_view text) {
    return FirstLetterToUpper(ToLower(text));
}

// A rough check that ignores the order of the characters. `IsPlainEmail` compares the whole
// structure.
bool IsValidEmail(std::string_view text) {
    const auto contains = [text](char wanted) { return text.find(wanted) != text.npos; };
    return contains('.') && contains('@') && ToUtf16(text).size() > 4 && !ContainsWhitespace(text);
}

std::string ToPrettyJSON(std::string_view text) {
    // An empty text is returned early, because the parser throws on it, as on any invalid JSON.
    // `ordered_json` keeps the keys in their original order instead of sorting them.
    return text.empty() ? "" : nlohmann::ordered_json::parse(text).dump(4);
}

bool IsPlainEmail(std::string_view text) {
    constexpr size_t Longest = 254;
    // Slashes aren't allowed, because mail programs would show the address as a link.
    static const std::string Word = "[A-Za-z0-9!#$%&'*+=?^_`{|}~-]+";
    // Hyphens are only possible between letters or digits, not at either end of a label.
    static const std::string Label = "[A-Za-z0-9]+(-+[A-Za-z0-9]+)*";
    static const std::string NoLastLabel = "([0-9]+|[A-Za-z])$";
    static const std::regex Plain(Word + "(\\." + Word + ")*@(" + Label + "\\.)+(?!" + NoLastLabel + ")" + Label);
    // The length is tested first, so the pattern never runs on longer texts.
    return text.size() <= Longest && std::regex_match(text.begin(), text.end(), Plain);
}

bool ContainsWhitespace(std::string_view text) {
    return std::ranges::any_of(ToUtf16(text), [](char16_t unit) { return u_isUWhiteSpace(unit); });
}

std::string Trim(std::string_view text) {
    const std::u16string units = ToUtf16(text);
    const auto isBlank = [](char16_t unit) { return u_isUWhiteSpace(unit); };
    const auto begin = std::ranges::find_if_not(units, isBlank);
    // Searches backwards only as far as `begin`. In a text of nothing but blanks both iterators
    // then meet, and the result is empty instead of a reversed range.
    const auto end = std::find_if_not(units.rbegin(), std::make_reverse_iterator(begin), isBlank).base();
    return FromUtf16(std::u16string(begin, end));
}

// True for an empty text, too. Besides white space it covers control characters and those that
// Unicode marks as ignorable, such as the zero-width space. The empty braille pattern is in none
// of these groups and needs its own check.
bool IsInvisible(std::string_view text) {
    constexpr UChar32 BrailleWithoutDots = 0x2800;
    const auto letters = icu::UnicodeString::fromUTF8({text.data(), static_cast<int32_t>(text.size())});
    // Advances by whole code points, so that a pair is judged as one character.
    for (int32_t i = 0; i < letters.length(); i = letters.moveIndex32(i, 1)) {
        const UChar32 letter = letters.char32At(i);
        if (!u_isUWhiteSpace(letter) && !u_iscntrl(letter) && letter != BrailleWithoutDots &&
            !u_hasBinaryProperty(letter, UCHAR_DEFAULT_IGNORABLE_CODE_POINT))
            return false;
    }
    return true;
}

// Drops all characters above U+FFFF, whether they are emojis or not. Symbols below that, such as
// U+2600, remain.
std::string TrimEmojis(std::string_view text) {
    std::u16string units = ToUtf16(text);
    std::erase_if(units, IsSurrogate);
    return FromUtf16(units);
}

Host ParseHost(std::string_view text, int defaultPort) {
    const size_t colon = text.find(':');
    // With several colons, as in an IPv6 address, none can be taken for the start of a port, so
    // the whole text is the host.
    if (colon == text.npos || text.find(':', colon + 1) != text.npos)
        return {std::string(text), defaultPort};

    const std::string_view digits = text.substr(colon + 1);
    int port = 0;
    const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), port);
    // The number must extend to the end of the text: "host:80" gives 80, while "host:80a" and
    // "host:" give port 0, not the default.
    const bool isNumber = error == std::errc() && end == digits.data() + digits.size();
    return {std::string(text.substr(0, colon)), isNumber ? port : 0};
}

// Calculates an HMAC with `key`, not a plain hash, and returns its 32 bytes as 44 Base64
// characters.
std::string ToSHA256(std::string_view text, std::string_view key) {
    unsigned char digest[EVP_MAX_MD_SIZE];
    unsigned length = 0;
    const auto* bytes = reinterpret_cast<const unsigned char*>(text.data());
    if (!HMAC(EVP_sha256(), key.data(), static_cast<int>(key.size()), bytes, text.size(), digest, &length))
        throw std::runtime_error("SHA-256 is not available");
    return ToBase64(digest, length);
}

// The 16 bytes are returned as 24 Base64 characters, not in the usual hexadecimal form.
std::string ToMD5(std::string_view text) {
    unsigned char digest[EVP_MAX_MD_SIZE];
    unsigned length = 0;
    if (!EVP_Digest(text.data(), text.size(), digest, &length, EVP_md5(), nullptr))
        throw std::runtime_error("MD5 is not available");
    return ToBase64(digest, length);
}

std::string ShortenPersistentDataPath(std::string_view text) {
    return Replace(text, DataFolder::Path().string(), "data:/");
}

std::string HidePlayersFolders(std::string_view text) {
    const char* home = std::getenv("HOME");
    // The data folder comes first, because it may be inside the home folder. Once the start of its
    // path were "~", it would no longer be found.
    const std::string shortened = ShortenPersistentDataPath(text);
    // A home folder of "/" is left alone, or each slash in the text would become "~".
    return home && std::string_view(home).size() > 1 ? Replace(shortened, home, "~") : shortened;
}

// Takes one number per character from the caller's generator, and so advances its state.
std::string RandomAlphaNumericString(int length, Random& random) {
    std::string text;
    for (int i = 0; i < length; ++i)
        text += AlphaNumerics[random.Next(static_cast<int32_t>(AlphaNumerics.size()))];
    return text;
}

std::string RandomAlphaNumericString(int length) {
    // Skips the highest byte values. Otherwise the first characters would be more likely than the others.
    constexpr size_t UnbiasedCount = 256 / AlphaNumerics.size() * AlphaNumerics.size();
    std::string text;
    while (text.size() < static_cast<size_t>(length)) {
        unsigned char byte;
        if (RAND_bytes(&byte, 1) != 1)
            throw std::runtime_error("The system gives no random numbers");
        if (byte < UnbiasedCount)
            text += AlphaNumerics[byte % AlphaNumerics.size()];
    }
    return text;
}

} // namespace warren::StringExtensions
