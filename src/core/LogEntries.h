#pragma once

#include "core/DateTimeExtensions.h"

#include <cstddef>
#include <string>
#include <string_view>
#include <vector>

namespace warren {

struct LogEntry {
    std::string timestamp;
    std::string message;
};

// The last messages written to the console, for bug reports.
class LogEntries {
public:
    static constexpr size_t Capacity = 500;
    static constexpr size_t MaxMessageLength = 500;

    // Messages longer than MaxMessageLength are cut, and end with "...".
    void Add(std::string_view message, DateTime time);

    // All stored messages, from oldest to newest.
    std::vector<LogEntry> GetPopulated() const;

private:
    std::vector<LogEntry> _ring;
    size_t _oldest = 0;
};

} // namespace warren
