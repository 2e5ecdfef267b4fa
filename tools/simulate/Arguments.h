#pragma once

#include "core/Direction.h"
#include "engine/Result.h"

#include <optional>
#include <string>
#include <utility>
#include <vector>

namespace warren {

struct Arguments {
    std::string levelFile;
    std::string moves; // N, E, S, W, and '.' to wait
    std::vector<std::pair<int, Direction>> inputs;
    std::string replayFile;
    std::string recordFile;
    std::optional<int> seed;
    std::optional<int> ticks;
    int warmRounds = 0;
    bool showsText = false; // the level in letters, and nothing is played
    int pictureTick = 0;
    std::string pictureFile;
    bool showsCosts = false; // of a tick, on standard error
};

inline constexpr const char* Usage =
    "simulate LEVEL.json [--moves MOVES] [--inputs TICK:DIR,TICK:DIR,...] [--replay FILE] [--record FILE] [--seed N] "
    "[--ticks N] [--warm N] [--picture TICK:FILE.png] [--text] [--costs]";

Result<Arguments> ParseArguments(const std::vector<std::string>& words);

std::optional<Direction> ToDirection(char letter);

} // namespace warren
