// The game: warren [LEVEL.json...]

#include "app/LevelRun.h"

#include <chrono>
#include <cstdio>

int main(int count, char** words) {
    using namespace warren;
    const auto run = LevelRun::Open({.title = "Warren"}, {words + 1, words + count});
    if (!run) {
        std::fprintf(stderr, "Warren can't start: %s\n", run.Error().c_str());
        return 1;
    }
    auto last = std::chrono::steady_clock::now();
    float seconds = 0;
    while ((*run)->RunFrame(seconds)) {
        const auto now = std::chrono::steady_clock::now();
        seconds = std::chrono::duration<float>(now - last).count();
        last = now;
    }
    return 0;
}
