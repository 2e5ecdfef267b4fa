#pragma once

#include "Search.h"

#include <set>
#include <string>

namespace warren {

// What there is to say about a level besides its shortest rounds.
struct Judgement {
    bool isWonByHoldingAKey = false;
    bool isWonByWalking = false; // to the exit, with everything left as it is
    bool isGoldFoundByWalking = false;
    int luckPercent = 0;          // of rounds with random moves that reach the exit
    std::set<std::string> things; // that this round uses
};

bool IsWonByHoldingAKey(const std::shared_ptr<Level>& level);

Judgement Judge(const std::shared_ptr<Level>& level, const Solution& solution, const SearchLimits& limits);

} // namespace warren
