/*
 * Pairs a writer that passes on fractions of a millisecond with a reader that accepts whole
 * numbers within the range of DateTime.
 */
#pragma once

#include "core/DateTimeExtensions.h"
#include "engine/RecordJson.h"

#include <chrono>
#include <optional>
#include <string>
#include <string_view>

// Converts dates to JSON numbers: milliseconds since 1970. Null means no date.
namespace warren::MillisecondTimestampConverter {

inline std::string WriteJson(std::optional<DateTime> time) {
    return time ? ToJson(std::chrono::duration<double, std::milli>(time->time_since_epoch()).count()) : "null";
}

inline Result<std::optional<DateTime>> ReadJson(std::string_view json) {
    using std::chrono::milliseconds;
    constexpr int64_t Latest = std::chrono::duration_cast<milliseconds>(DateTime::max().time_since_epoch()).count();
    const auto count = FromJson<std::optional<int64_t>>(json);
    if (!count)
        return Failure{count.Error()};
    // Null is a successful result without a date, unlike the failure above.
    if (!*count)
        return std::optional<DateTime>();
    // Checked before the conversion below, because a larger count could overflow in DateTime's own
    // unit.
    if (**count < -Latest || **count > Latest)
        return Failure{"the date is out of range"};
    return std::optional(DateTime(milliseconds(**count)));
}

} // namespace warren::MillisecondTimestampConverter
