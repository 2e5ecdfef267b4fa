/*
 * Logs the time since construction in seconds, with the level in front and a colour chosen by it.
 */
#include "core/Benchmark.h"

#include "core/FloatExtensions.h"
#include "core/Logger.h"
#include "core/StringExtensions.h"

namespace warren {

void Benchmark::Stop(std::string_view logTag, int level) const {
    using namespace std::chrono;
    // The cast cuts off fractions: 1234.9 ms count as 1234 and become 1.234 seconds.
    const auto millis = duration_cast<milliseconds>(steady_clock::now() - _start).count();
    const float seconds = FloatExtensions::Round(static_cast<float>(millis) / 1000.0f, 3);
    const std::string text = StringExtensions::Bracketed(std::to_string(level)) + " " + std::string(logTag) + " in " +
                             FloatExtensions::ToString(seconds) + "s";
    LogInfo(*this, StringExtensions::Colored(text, ColorHexForLevel(level)));
}

std::string_view Benchmark::ColorHexForLevel(int level) {
    switch (level) {
    case 0:
        return "9c75ff";
    case 1:
        return "7593ff";
    case 2:
        return "75c8ff";
    case 3:
        return "75fffa";
    // Levels from 4 on, and negative ones, share this colour.
    default:
        return "75ffb5";
    }
}

} // namespace warren
