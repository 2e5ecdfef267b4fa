/*
 * Checks how numbers and times are rounded, formatted and parsed. The number formats use a
 * language that is set globally, so their fixture gives the device a different locale and restores
 * both afterwards. The other tests need no shared state and compare fixed inputs with exact
 * results.
 */
#include "core/DateTimeExtensions.h"
#include "core/FloatExtensions.h"
#include "core/IntExtensions.h"

#include <gtest/gtest.h>
#include <unicode/locid.h>

namespace warren {
namespace {

TEST(Float, Rounding) {
    using namespace FloatExtensions;
    // As a float, 2.675 is slightly below its decimal value and rounds down. 0.125 is exact, so
    // there the tie goes to the even digit.
    EXPECT_EQ(Round(2.675f, 2), 2.67f);
    EXPECT_EQ(Round(0.125f, 2), 0.12f);
    EXPECT_EQ(RoundToInt(2.5f), 2);
    EXPECT_EQ(RoundToInt(3.5f), 4);
    EXPECT_EQ(SecondsToMillis(0.0125f), 12);
    // Rounds towards negative infinity, not towards zero.
    EXPECT_EQ(Floor(-1.25f, 1), -1.3f);
    EXPECT_EQ(CeilToInt(1.01f), 2);
    EXPECT_EQ(ToString(0.001f), "0.001");
}

// The format of numbers depends on the game's language, not on the device's.
class Numbers : public testing::Test {
protected:
    Numbers() { icu::Locale::setDefault(icu::Locale("ar_EG"), _status); }
    ~Numbers() override {
        icu::Locale::setDefault(_former, _status);
        IntExtensions::SetLanguage("en");
    }

private:
    UErrorCode _status = U_ZERO_ERROR;
    // Initialised before the constructor's body changes the default, so it holds the locale to
    // restore.
    icu::Locale _former = icu::Locale::getDefault();
};

TEST_F(Numbers, UseTheLanguageOfTheGame) {
    EXPECT_EQ(IntExtensions::ToLocaleString(1234567), "1,234,567");
    IntExtensions::SetLanguage("es");
    EXPECT_EQ(IntExtensions::ToLocaleString(-1234), "-1.234");
    IntExtensions::SetLanguage("ar");
    EXPECT_EQ(IntExtensions::WithDecimals(12.5, 1), "12.5");
}

TEST_F(Numbers, AreAbbreviated) {
    struct Case {
        int32_t value;
        const char* language;
        const char* text;
    };
    // Korean units grow by a factor of 10,000: 만 is 10,000 and 억 is 100,000,000. So 2349999 is
    // 234.9999만, rounded to 235만, and 12345678 is already given as 0.12억.
    const Case cases[] = {
        {999, "en", "999"},         {1234, "en", "1.2K"},       {123456, "en", "123K"}, {1234567, "en", "1.2M"},
        {1000, "ko", "1.0K"},       {1234, "ko", "1.2천"},      {12345, "ko", "1.2만"}, {2349999, "ko", "235만"},
        {12345678, "ko", "0.12억"}, {123456789, "ko", "1.2억"},
    };
    for (const auto& [value, language, text] : cases)
        EXPECT_EQ(IntExtensions::NumericAbbreviation(value, language, true, true), text);
    EXPECT_EQ(IntExtensions::NumericAbbreviation(54321, "en", true, false), "54,321");
}

TEST(Int, BitsAndTimes) {
    using namespace IntExtensions;
    // Bit 32 lies beyond the 32 bits of the value. It counts as set because the sign, bit 31, is
    // extended.
    EXPECT_EQ(GetBitIndexes(static_cast<int32_t>(0x80000005), 33), (std::vector{0, 2, 31, 32}));
    EXPECT_EQ(ToMMSSString(75), "01:15");
    EXPECT_EQ(ToMMSSString(6000), "100:00");
    EXPECT_EQ(ToDHMString(90061), "1d 1h 1m");
}

TEST(DateTime, TextsAndSpans) {
    using namespace std::chrono;
    using namespace DateTimeExtensions;
    const DateTime time = sys_days(2024y / March / 5) + 14h + 7min + 9s + 900ms;
    EXPECT_EQ(ToISO8601String(time), "2024-03-05T14:07:09Z");
    EXPECT_EQ(FromISO8601String("2024-03-05T14:07:09Z"), time - 900ms);
    // Fractions of a second are accepted but dropped, just as they are when writing.
    EXPECT_EQ(FromISO8601String("2024-03-05T14:07:09.900Z"), time - 900ms);
    for (const char* wrong : {"", "2024-03-05", "2024-02-30T14:07:09Z", "2024-03-05 14:07:09Z", "2024-03-05T24:07:09Z"})
        EXPECT_EQ(FromISO8601String(wrong), std::nullopt) << wrong;
    EXPECT_EQ(Timestamp(time), 1709647629.9);
    EXPECT_EQ(ToHHMMSSStringUntil(time, time + 26h + 3min + 4s), "26:03:04");
    EXPECT_EQ(ToHHMMSSStringUntil(time, time - 90s), "00:00:00");
    // -1.9 seconds are cut towards zero.
    EXPECT_EQ(SecondsSince(time, time + 1900ms), -1);
    EXPECT_EQ(YearsSince(time + 31556951s, time), 0);
    // A year is the average Gregorian one of 365.2425 days, which is 31,556,952 seconds, and not a
    // calendar year.
    EXPECT_EQ(YearsSince(time + 31556952s, time), 1);
}

} // namespace
} // namespace warren
