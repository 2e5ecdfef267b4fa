#include "server/RateLimiter.h"

#include <algorithm>

namespace warren {

bool RateLimiter::Try(const std::string& who) {
    constexpr size_t MostKnown = 10'000;
    const std::lock_guard lock(_mutex);
    const Clock::time_point now = Clock::now();
    if (_settledAt.size() >= MostKnown) {
        std::erase_if(_settledAt, [now](const auto& known) { return known.second <= now; });
        if (_settledAt.size() >= MostKnown)
            _settledAt.erase(std::ranges::min_element(_settledAt, {}, [](const auto& known) { return known.second; }));
    }
    Clock::time_point& settledAt = _settledAt[who];
    const Clock::time_point start = std::max(settledAt, now);
    if (start - now > _most)
        return false;
    settledAt = start + _between;
    return true;
}

void RateLimiter::Forgive(const std::string& who) {
    const std::lock_guard lock(_mutex);
    if (const auto known = _settledAt.find(who); known != _settledAt.end())
        known->second -= _between;
}

} // namespace warren
