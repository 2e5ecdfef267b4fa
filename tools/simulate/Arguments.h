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
    std::string moves; // in the format of MoveList
    TimedMoves inputs;
    std::string replayFile;
    std::string recordFile;
    std::optional<int> seed;
    std::optional<int> ticks;
    int warmRounds = 0;
    bool showsText = false; // prints the level as text, without playing it
    int pictureTick = 0;
    std::string pictureFile = {};
    bool showsCosts = false; // prints the time per tick to standard error
    // Logs entities that are added and removed, paths of chasing enemies, the entity pool, and the states
    // of a recorded round.
    bool logsEntities = false;
};

Arguments ReadArguments(CommandLine line);

} // namespace warren
