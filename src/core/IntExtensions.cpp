/*
 * Turns numbers into text for the game and has helpers for clamping and bit masks. Localized
 * numbers go through Format() with one shared ICU locale, which SetLanguage() replaces.
 * NumericAbbreviation() builds on these functions, so its separators follow that locale, while its
 * own language parameter selects only the units.
 */
#include "core/IntExtensions.h"

#include <unicode/numberformatter.h>

#include <algorithm>
#include <cmath>
#include <limits>

namespace warren::IntExtensions {

namespace {

std::string TwoDigits(int value) {
    return (value < 10 ? "0" : "") + std::to_string(value);
}

// The language for formatting numbers. Numbers appear inside the game's texts, so this is the game's language, not the
// device's. Digits are always 0 to 9.
icu::Locale& Language() {
    static icu::Locale language("en");
    return language;
}

// ICU calls do nothing once the status holds an error, so one check at the end is enough. The
// fallback is plain digits without decimals.
std::string Format(const icu::number::UnlocalizedNumberFormatter& formatter, double value) {
    UErrorCode status = U_ZERO_ERROR;
    std::string text;
    formatter.locale(Language()).formatDouble(value, status).toString(status).toUTF8String(text);
    return U_SUCCESS(status) ? text : std::to_string(static_cast<int64_t>(value));
}

} // namespace

int32_t ToInt32(int64_t value) {
    using Limits = std::numeric_limits<int32_t>;
    return static_cast<int32_t>(std::clamp<int64_t>(value, Limits::min(), Limits::max()));
}

std::vector<int> GetBitIndexes(int32_t mask, int maxCount) {
    std::vector<int> indexes;
    for (int i = 0; mask != 0 && i < maxCount; ++i) {
        // The remainder keeps the shift below 32, since a larger one is undefined. Mask 5 with
        // maxCount 40 gives 0, 2, 32 and 34.
        if (static_cast<uint32_t>(mask) >> (i % 32) & 1u)
            indexes.push_back(i);
    }
    return indexes;
}

void SetLanguage(std::string_view code) {
    Language() = icu::Locale((std::string(code) + "@numbers=latn").c_str());
}

// The value passes through a double, which holds every integer exactly only up to 2^53.
std::string ToLocaleString(int64_t value) {
    // Also separates the thousands of 4-digit numbers, which some languages don't. So all prices in a column look
    // alike.
    return Format(icu::number::NumberFormatter::with().grouping(UNUM_GROUPING_ON_ALIGNED), static_cast<double>(value));
}

std::string WithDecimals(double value, int decimals) {
    return Format(icu::number::NumberFormatter::with()
                      .precision(icu::number::Precision::fixedFraction(decimals))
                      .grouping(UNUM_GROUPING_OFF),
                  value);
}

// Minutes don't roll over into hours: 3661 becomes "61:01".
std::string ToMMSSString(int seconds) {
    return TwoDigits(seconds / 60) + ":" + TwoDigits(seconds % 60);
}

std::string ToDHMString(int seconds) {
    return std::to_string(seconds / 86400) + "d " + std::to_string(seconds / 3600 % 24) + "h " +
           std::to_string(seconds / 60 % 60) + "m";
}

std::string NumericAbbreviation(int32_t value, std::string_view language, bool floor, bool abbreviateThousands) {
    // Callers divide by a smaller unit first and scale afterwards, so that rounding down keeps a
    // decimal. For 1,290, in(100) is 12.9, floored to 12, and a tenth of it gives 1.2K; without
    // floor it is 1.3K.
    const auto in = [count = static_cast<float>(value), floor](float unit) {
        return floor ? std::floor(count / unit) : count / unit;
    };
    // From 100 on, the decimal is dropped to keep the text short: 123,400 becomes 123K.
    const auto shortened = [](float figure, const char* unit) {
        return WithDecimals(figure, figure >= 100 ? 0 : 1) + unit;
    };
    const float thousands = in(100) / 10;
    if (language == "ko") {
        if (value > 100'000'000)
            return WithDecimals(in(10'000'000) / 10, 1) + "억";
        // Below 억, which is 100 million, a second decimal keeps the figure useful: 50,000,000
        // becomes 0.50억.
        if (value > 10'000'000)
            return WithDecimals(in(1'000'000) / 100, 2) + "억";
        if (value > 10'000)
            return shortened(in(1'000) / 10, "만");
        if (value > 1'000 && abbreviateThousands)
            return shortened(thousands, "천");
    } else if (value > 999'999) {
        return shortened(in(100'000) / 10, "M");
    }
    return value >= 1'000 && abbreviateThousands ? shortened(thousands, "K") : ToLocaleString(value);
}

} // namespace warren::IntExtensions
