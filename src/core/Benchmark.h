#pragma once

#include <chrono>
#include <string_view>

namespace warren {

// Measures the time since its construction, and logs it.
class Benchmark {
public:
    // `level` is the nesting depth, 0 for the outermost measurement. It selects the colour of the log line.
    void Stop(std::string_view logTag, int level) const;

    // Measures how long the action takes. Logs nothing if it throws.
    template<class Action> static void Time(std::string_view logTag, const Action& action) {
        const Benchmark benchmark;
        {
            const Nesting nesting;
            action();
        }
        benchmark.Stop(logTag, _level);
    }

    static std::string_view ColorHexForLevel(int level);

private:
    struct Nesting {
        Nesting() { ++_level; }
        ~Nesting() { --_level; }
    };

    static inline int _level = 0;

    std::chrono::steady_clock::time_point _start = std::chrono::steady_clock::now();
};

} // namespace warren
