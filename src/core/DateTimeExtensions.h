#pragma once

#include <chrono>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace warren {

// Always in UTC.
using DateTime = std::chrono::system_clock::time_point;

namespace DateTimeExtensions {

// Seconds since 1970, including fractions.
double Timestamp(DateTime time);

// Rounds towards zero to whole units. Returns 64 bits, because milliseconds would overflow 32 bits after 25 days.
int64_t MillisSince(DateTime time, DateTime start);
int64_t SecondsSince(DateTime time, DateTime start);

// Whole years of 365.2425 days, the average of the Gregorian calendar.
int64_t YearsSince(DateTime time, DateTime start);

// Example: 2024-03-05T14:07:09Z
std::string ToISO8601String(DateTime time);

// Parses an ISO 8601 string. Ignores fractions of a second. Empty if the format or the date is invalid.
std::optional<DateTime> FromISO8601String(std::string_view text);

// The remaining time as hours, minutes and seconds. Hours may exceed 24: "26:03:04". Returns "00:00:00" if the time is
// over.
std::string ToHHMMSSStringUntil(DateTime now, DateTime future);

} // namespace DateTimeExtensions

namespace DateTimeHelper {

double UTCTimestamp();
std::string NowISO8601String();

} // namespace DateTimeHelper

} // namespace warren
