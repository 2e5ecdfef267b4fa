#include "server/RateLimiter.h"

#include <algorithm>

namespace warren {

bool RateLimiter::Try(const std::string& key) {
    constexpr size_t MostKnown = 10'000;
    const std::lock_guard lock(_mutex);
    const Clock::time_point now = Clock::now();
    if (_expiryByKey.size() >= MostKnown) {
        std::erase_if(_expiryByKey, [now](const auto& known) { return known.second <= now; });
        if (_expiryByKey.size() >= MostKnown)
            _expiryByKey.erase(
                std::ranges::min_element(_expiryByKey, {}, [](const auto& known) { return known.second; }));
    }
    Clock::time_point& expiry = _expiryByKey[key];
    const Clock::time_point start = std::max(expiry, now);
    if (start - now > _burst)
        return false;
    expiry = start + _between;
    return true;
}

void RateLimiter::Forgive(const std::string& key) {
    const std::lock_guard lock(_mutex);
    if (const auto known = _expiryByKey.find(key); known != _expiryByKey.end())
        known->second -= _between;
}

} // namespace warren
