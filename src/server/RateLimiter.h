#pragma once

#include <chrono>
#include <map>
#include <mutex>
#include <string>

namespace warren {

// Slows down whoever tries something too often: so many times at once, then once in a while. It is forgotten with the
// program.
class RateLimiter {
public:
    RateLimiter(int atOnce, std::chrono::seconds between) : _between(between), _most(between * (atOnce - 1)) {}

    // False when he has to wait; that doesn't count.
    bool Try(const std::string& who);

    // That one was no fault.
    void Forgive(const std::string& who);

private:
    using Clock = std::chrono::steady_clock;

    const Clock::duration _between;
    const Clock::duration _most;
    std::mutex _mutex;
    std::map<std::string, Clock::time_point> _settledAt; // each try takes a while to be forgotten, one after the other
};

} // namespace warren
