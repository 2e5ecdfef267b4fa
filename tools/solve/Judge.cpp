/*
 * Rates a level by playing it in simple ways and by searching it again with walking only. Judge
 * combines these results with the solution it is given, which decides whether luck and used things
 * are worth finding out.
 */
#include "Judge.h"

#include "RoundPlayer.h"

#include <algorithm>

namespace warren {

namespace {

constexpr std::string_view Directions = "NESW";

} // namespace

int LuckPercent(const std::shared_ptr<Level>& level) {
    constexpr int Rounds = 200;
    constexpr int Steps = 200;
    RoundPlayer player(level);
    int won = 0;
    // The seeds run from 1 to 200, so a level gets the same percentage each time. With 57 wins, 57
    // * 100 / 200 is cut to 28.
    for (int round = 0; round < Rounds; ++round)
        won += player.WinsByStrolling(round + 1, Steps);
    return won * 100 / Rounds;
}

bool IsWonByHoldingAKey(const std::shared_ptr<Level>& level) {
    constexpr size_t Long = 40;
    RoundPlayer player(level);
    // Stops at the first direction that wins.
    return std::ranges::any_of(Directions, [&player](char direction) {
        return player.Play(std::string(Long, direction)).endResult == EndResult::Win;
    });
}

Judgement Judge(const std::shared_ptr<Level>& level, const Solution& solution, const SearchLimits& limits) {
    RoundPlayer player(level);
    Judgement judgement;
    judgement.isWonByHoldingAKey = IsWonByHoldingAKey(level);

    SearchLimits walking = limits;
    walking.walksOnly = true;
    const Solution walk = Search(level, walking);
    judgement.isWonByWalking = walk.exit.has_value();
    judgement.isGoldFoundByWalking = walk.gold.has_value();
    // Without a way to the exit the percentage stays 0, and the 200 rounds are saved.
    if (solution.exit)
        judgement.luckPercent = LuckPercent(level);
    if (solution.gold)
        judgement.things = player.ThingsUsedBy(*solution.gold);
    return judgement;
}

} // namespace warren
