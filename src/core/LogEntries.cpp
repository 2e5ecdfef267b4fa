/*
 * Fills a vector up to its capacity and then uses it as a ring, in which each new entry replaces
 * the oldest.
 */
#include "core/LogEntries.h"

#include "core/StringExtensions.h"

#include <algorithm>

namespace warren {

void LogEntries::Add(std::string_view message, DateTime time) {
    LogEntry entry = {DateTimeExtensions::ToISO8601String(time),
                      StringExtensions::Truncate(message, MaxMessageLength, true)};
    if (_ring.size() < Capacity) {
        _ring.push_back(std::move(entry));
        return;
    }
    _ring[_oldest] = std::move(entry);
    _oldest = (_oldest + 1) % Capacity;
}

std::vector<LogEntry> LogEntries::GetPopulated() const {
    std::vector<LogEntry> entries(_ring.size());
    // Until the ring is full, _oldest stays 0, so this is a plain copy.
    std::ranges::rotate_copy(_ring, _ring.begin() + static_cast<std::ptrdiff_t>(_oldest), entries.begin());
    return entries;
}

} // namespace warren
