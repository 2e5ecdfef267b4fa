#pragma once

#include "level/Level.h"

#include <memory>
#include <optional>
#include <string>

namespace warren {

// When one makes the next move.
enum class Pace {
    Calm,    // when everything has come to rest
    Patient, // after some seconds, or later
    Quick,   // at any time
    Hasty,   // at once, so that there are fewer moments in which to move
};

struct SearchLimits {
    size_t states = 200'000;
    int processes = 3;
    bool searchesAll = false; // goes on when the shortest rounds are known
    Pace pace = Pace::Quick;
    bool walksOnly = false; // never changes anything but the rabbit's place and the gold
};

struct Solution {
    std::optional<std::string> exit; // the shortest moves to it
    std::optional<std::string> gold; // the shortest moves that find all gold and leave
    size_t states = 0;
    size_t lostRounds = 0; // moves that lost the rabbit
    size_t traps = 0;      // states without any way out; only known when everything was searched
    bool isComplete = false;
};

// How many there are, without the rests.
size_t MoveCount(const std::string& moves);

// In breadth: the same level has the same solution, however many processes look for it.
Solution Search(const std::shared_ptr<Level>& level, const SearchLimits& limits);

} // namespace warren
