#pragma once

#include <chrono>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace warren {

// Always UTC.
using DateTime = std::chrono::system_clock::time_point;

namespace DateTimeExtensions {

// Seconds since 1970, with their fraction.
double Timestamp(DateTime time);

// Whole units, cut towards zero. In 64 bits: 32 would overflow after 25 days.
int64_t MillisSince(DateTime time, DateTime start);
int64_t SecondsSince(DateTime time, DateTime start);

// Mean Gregorian years of 365.2425 days.
int64_t YearsSince(DateTime time, DateTime start);

// 2024-03-05T14:07:09Z
std::string ToISO8601String(DateTime time);

// Of such a text, perhaps with a fraction of a second, which is dropped. None for anything else.
std::optional<DateTime> FromISO8601String(std::string_view text);

// A countdown, 26:03:04 for a day and two hours and more; 00:00:00 once the time has come.
std::string ToHHMMSSStringUntil(DateTime now, DateTime future);

} // namespace DateTimeExtensions

namespace DateTimeHelper {

double UTCTimestamp();
std::string NowISO8601String();

} // namespace DateTimeHelper

} // namespace warren
