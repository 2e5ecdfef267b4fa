#pragma once

#include "engine/OrderedMap.h"

#include <chrono>
#include <string>
#include <string_view>

namespace warren {

// Where the time of the ticks goes, by class of component and by system. It only measures while somebody has given it
// to the environment.
class TickCosts {
public:
    void BeginTick() { _since = Clock::now(); }
    // What has passed since the last call goes to this name.
    void Take(std::string_view name);
    void EndTick() { ++_ticks; }

    // The dearest first, in nanoseconds a tick.
    std::string Table() const;

private:
    using Clock = std::chrono::steady_clock;

    OrderedMap<Clock::duration> _costs;
    Clock::time_point _since;
    int _ticks = 0;
};

} // namespace warren
