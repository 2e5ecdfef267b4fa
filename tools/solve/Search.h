#pragma once

#include "level/Level.h"

#include <memory>
#include <optional>
#include <string>

namespace warren {

// When the player makes the next move.
enum class Pace {
    Calm,    // waits after each move until everything has come to rest
    Patient, // waits for three seconds or longer after each move
    Quick,   // moves at any time, also while other things are moving
    Hasty,   // moves again immediately, which leaves the fewest states to search
};

struct SearchLimits {
    size_t states = 200'000;
    int processes = 3;
    bool searchesAll = false; // continues after the shortest rounds are found
    Pace pace = Pace::Quick;
    bool walksOnly = false; // only tries moves that change nothing but the rabbit's position and the gold
};

struct Solution {
    std::optional<std::string> exit; // the shortest list of moves that reaches the exit
    std::optional<std::string> gold; // the shortest list of moves that collects all gold and reaches the exit
    size_t states = 0;
    size_t lostRounds = 0; // moves after which the round was lost or stuck, or never came to rest
    size_t traps = 0;      // states from which the exit can't be reached; only known after a complete search
    bool isComplete = false;
};

// Number of moves, without the waits.
size_t MoveCount(const std::string& moves);

// Breadth-first search. The number of processes doesn't affect the result.
Solution Search(const std::shared_ptr<Level>& level, const SearchLimits& limits);

} // namespace warren
