#pragma once

#include "core/DateTimeExtensions.h"
#include "engine/RecordJson.h"

#include <chrono>
#include <optional>
#include <string>
#include <string_view>

// Dates as JSON numbers: the milliseconds since 1970. A null is no date.
namespace warren::MillisecondTimestampConverter {

inline std::string WriteJson(std::optional<DateTime> time) {
    return time ? ToJson(std::chrono::duration<double, std::milli>(time->time_since_epoch()).count()) : "null";
}

inline Result<std::optional<DateTime>> ReadJson(std::string_view json) {
    const auto milliseconds = FromJson<std::optional<int64_t>>(json);
    if (!milliseconds)
        return Failure{milliseconds.Error()};
    return *milliseconds ? std::optional(DateTime(std::chrono::milliseconds(**milliseconds))) : std::nullopt;
}

} // namespace warren::MillisecondTimestampConverter
