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
    int luckPercent = 0;
    std::set<std::string> things; // that this round uses
};

// Of strolls that reach the exit: where many do, nobody has to think.
int LuckPercent(const std::shared_ptr<Level>& level);

bool IsWonByHoldingAKey(const std::shared_ptr<Level>& level);

Judgement Judge(const std::shared_ptr<Level>& level, const Solution& solution, const SearchLimits& limits);

} // namespace warren
