#pragma once

#include "core/CommandLine.h"
#include "play/TimedMoves.h"

#include <optional>
#include <string>

namespace warren {

inline constexpr const char* SimulateUsage =
    "usage: simulate LEVEL.json [--moves MOVES] [--inputs "
    "TICK:DIR,TICK:DIR,...] [--replay FILE] [--record FILE] [--seed N] "
    "[--ticks N] [--warm N] [--picture TICK:FILE.png] [--text] [--costs] [--log]";

struct Arguments {
    std::string levelFile = {};
    std::string moves; // as a MoveList has them
    TimedMoves inputs;
    std::string replayFile;
    std::string recordFile;
    std::optional<int> seed;
    std::optional<int> ticks;
    int warmRounds = 0;
    bool showsText = false; // the level in letters, and nothing is played
    int pictureTick = 0;
    std::string pictureFile = {};
    bool showsCosts = false; // of a tick, on standard error
    // Which come and go, which way chasers take, what the pool holds, and the states of a recorded round.
    bool logsEntities = false;
};

Arguments ReadArguments(CommandLine line);

} // namespace warren
