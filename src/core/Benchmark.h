#pragma once

#include <chrono>
#include <string_view>

namespace warren {

// Logs how long something took. It starts when it is created.
class Benchmark {
public:
    // The level indents by colour: 0 for the outermost of nested timings.
    void Stop(std::string_view logTag, int level) const;

    // Times the action; one that throws logs nothing.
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
