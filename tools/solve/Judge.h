#pragma once

#include "Search.h"

#include <set>
#include <string>

namespace warren {

// What else is known about a level, besides its shortest rounds.
struct Judgement {
    bool isWonByHoldingAKey = false;
    bool isWonByWalking = false; // whether the level can be won by walking, without moving or switching anything
    bool isGoldFoundByWalking = false;
    int luckPercent = 0;
    std::set<std::string> things; // kinds of entities that the shortest round with all gold uses
};

// Percentage of random walks that reach the exit. If it's high, the level can be won without thinking.
int LuckPercent(const std::shared_ptr<Level>& level);

bool IsWonByHoldingAKey(const std::shared_ptr<Level>& level);

Judgement Judge(const std::shared_ptr<Level>& level, const Solution& solution, const SearchLimits& limits);

} // namespace warren
