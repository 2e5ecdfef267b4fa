#include "core/DateTimeExtensions.h"

#include <algorithm>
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
    return SecondsSince(time, start) / years::period::num;
}

std::string ToISO8601String(DateTime time) {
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

std::string ToHHMMSSStringUntil(DateTime now, DateTime future) {
    const auto left = static_cast<long long>(std::max<int64_t>(0, SecondsSince(future, now)));
    char text[64];
    std::snprintf(text, sizeof text, "%02lld:%02lld:%02lld", left / 3600, left / 60 % 60, left % 60);
    return text;
}

} // namespace DateTimeExtensions

double DateTimeHelper::UTCTimestamp() {
    return DateTimeExtensions::Timestamp(system_clock::now());
}

} // namespace warren
