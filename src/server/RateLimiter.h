#pragma once

#include <chrono>
#include <map>
#include <mutex>
#include <string>

namespace warren {

// Rate limiter: allows `atOnce` tries immediately, then one per `between`. Kept in memory only.
class RateLimiter {
public:
    RateLimiter(int atOnce, std::chrono::seconds between) : _between(between), _burst(between * (atOnce - 1)) {}

    // `key` names an account, network or the like. Returns false if there were too many tries. A refused try doesn't
    // count.
    bool Try(const std::string& key);

    // Makes the last try not count.
    void Forgive(const std::string& key);

private:
    using Clock = std::chrono::steady_clock;

    const Clock::duration _between;
    const Clock::duration _burst;
    std::mutex _mutex;
    // Time when all tries with a key will have expired. Each try takes `_between`.
    std::map<std::string, Clock::time_point> _expiryByKey;
};

} // namespace warren
