/*
 * Adds up clock time per name and prints the totals as averages over the finished ticks.
 */
#include "simulation/TickCosts.h"

#include <algorithm>
#include <vector>

namespace warren {

void TickCosts::Take(std::string_view name) {
    const Clock::time_point now = Clock::now();
    _costs[name] += now - _since;
    // Reads the clock again, so that the time spent on the map lookup above isn't charged to the
    // next name.
    _since = Clock::now();
}

std::string TickCosts::Table() const {
    std::vector costs(_costs.begin(), _costs.end());
    std::stable_sort(costs.begin(), costs.end(), [](const auto& a, const auto& b) { return a.second > b.second; });

    std::string table;
    for (const auto& [name, cost] : costs) {
        const auto nanoseconds = std::chrono::duration_cast<std::chrono::nanoseconds>(cost).count();
        // Avoids a division by zero if no tick has ended yet.
        const std::string perTick = std::to_string(nanoseconds / std::max(_ticks, 1));
        // Aligns the numbers to the right in eight columns: 1234 gets four spaces in front. The
        // minimum keeps the unsigned subtraction from wrapping around for longer numbers.
        table += std::string(8 - std::min<size_t>(perTick.size(), 8), ' ') + perTick + "  " + name + "\n";
    }
    return table;
}

} // namespace warren
