#pragma once

#include <chrono>
#include <map>
#include <mutex>
#include <string>

namespace warren {

// Rate limiter: allows `atOnce` tries immediately, then one per `between`. Kept in memory only.
class RateLimiter {
public:
    RateLimiter(int atOnce, std::chrono::seconds between) : _between(between), _most(between * (atOnce - 1)) {}

    // Returns false if `who` has to wait. Such a try doesn't count.
    bool Try(const std::string& who);

    // Makes the last try not count.
    void Forgive(const std::string& who);

private:
    using Clock = std::chrono::steady_clock;

    const Clock::duration _between;
    const Clock::duration _most;
    std::mutex _mutex;
    std::map<std::string, Clock::time_point> _settledAt; // when all tries will have expired; each takes `_between`
};

} // namespace warren
