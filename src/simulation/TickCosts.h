#pragma once

#include "engine/OrderedMap.h"

#include <chrono>
#include <string>
#include <string_view>

namespace warren {

// Measures how long each component class and each system takes per tick. Only active while
// LevelEnvironment::tickCosts points to it.
class TickCosts {
public:
    void BeginTick() { _since = Clock::now(); }
    // Adds the time since the previous call, or since BeginTick(), to the total of `name`.
    void Take(std::string_view name);
    void EndTick() { ++_ticks; }

    // The measured times in nanoseconds per tick, highest first.
    std::string Table() const;

private:
    using Clock = std::chrono::steady_clock;

    OrderedMap<Clock::duration> _costs;
    Clock::time_point _since;
    int _ticks = 0;
};

} // namespace warren
