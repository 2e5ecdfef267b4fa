/*
 * Turns time points into numbers and text, and parses such text back. ToISO8601String() and
 * FromISO8601String() share one layout in whole seconds, so a round trip drops any fraction. The
 * two functions of DateTimeHelper only feed the current system time into these conversions.
 * Nothing here keeps state.
 */
#include "core/DateTimeExtensions.h"

#include <algorithm>
#include <array>
#include <cstdio>

namespace warren {

using namespace std::chrono;

namespace DateTimeExtensions {

double Timestamp(DateTime time) {
    return duration<double>(time.time_since_epoch()).count();
}

int64_t MillisSince(DateTime time, DateTime start) {
    return duration_cast<milliseconds>(time - start).count();
}

int64_t SecondsSince(DateTime time, DateTime start) {
    return duration_cast<seconds>(time - start).count();
}

int64_t YearsSince(DateTime time, DateTime start) {
    // Drops the unfinished year: 365 days are 31,536,000 seconds, fewer than the 31,556,952 of an
    // average year, and give 0.
    return SecondsSince(time, start) / years::period::num;
}

std::string ToISO8601String(DateTime time) {
    // Rounding down, not towards zero, keeps the time of day positive before 1970: one second
    // before it is 23:59:59 on 1969-12-31.
    const auto day = floor<days>(time);
    const year_month_day date(day);
    const hh_mm_ss clock(floor<seconds>(time - day));
    char text[64];
    std::snprintf(text, sizeof text, "%04d-%02u-%02uT%02d:%02d:%02dZ", static_cast<int>(date.year()),
                  static_cast<unsigned>(date.month()), static_cast<unsigned>(date.day()),
                  static_cast<int>(clock.hours().count()), static_cast<int>(clock.minutes().count()),
                  static_cast<int>(clock.seconds().count()));
    return text;
}

std::optional<DateTime> FromISO8601String(std::string_view text) {
    constexpr std::string_view Form = "dddd-dd-ddTdd:dd:dd";
    if (text.size() <= Form.size() || text.back() != 'Z')
        return std::nullopt;
    std::array<int, 6> numbers{};
    // Moves on at each separator. The five in Form take it to 5 at most, the last index.
    size_t number = 0;
    for (size_t i = 0; i < Form.size(); ++i) {
        const bool isDigit = text[i] >= '0' && text[i] <= '9';
        if (Form[i] == 'd' ? !isDigit : text[i] != Form[i])
            return std::nullopt;
        if (isDigit)
            numbers.at(number) = numbers.at(number) * 10 + (text[i] - '0');
        else
            ++number;
    }
    const year_month_day date{year(numbers[0]), month(static_cast<unsigned>(numbers[1])),
                              day(static_cast<unsigned>(numbers[2]))};
    // The pattern only checks for digits, so 2024-02-30 or a leap second of 60 gets this far and
    // is refused here.
    if (!date.ok() || numbers[3] > 23 || numbers[4] > 59 || numbers[5] > 59)
        return std::nullopt;
    return sys_days(date) + hours(numbers[3]) + minutes(numbers[4]) + seconds(numbers[5]);
}

std::string ToHHMMSSStringUntil(DateTime now, DateTime future) {
    const auto left = static_cast<long long>(std::max<int64_t>(0, SecondsSince(future, now)));
    char text[64];
    // 93784 seconds give 26:03:04.
    std::snprintf(text, sizeof text, "%02lld:%02lld:%02lld", left / 3600, left / 60 % 60, left % 60);
    return text;
}

} // namespace DateTimeExtensions

double DateTimeHelper::UTCTimestamp() {
    return DateTimeExtensions::Timestamp(system_clock::now());
}

std::string DateTimeHelper::NowISO8601String() {
    return DateTimeExtensions::ToISO8601String(system_clock::now());
}

} // namespace warren
