#include "Judge.h"

#include "RoundPlayer.h"

#include <algorithm>

namespace warren {

namespace {

constexpr std::string_view Directions = "NESW";

int LuckPercent(RoundPlayer& player, size_t moveCount) {
    constexpr int Rounds = 1000;
    Random random(1);
    int won = 0;
    for (int round = 0; round < Rounds; ++round) {
        std::string moves;
        for (size_t i = 0; i < moveCount; ++i)
            moves += Directions[static_cast<size_t>(random.Next(4))];
        won += player.Play(moves).endResult == EndResult::Win;
    }
    return won * 100 / Rounds;
}

} // namespace

bool IsWonByHoldingAKey(const std::shared_ptr<Level>& level) {
    constexpr size_t Long = 40;
    RoundPlayer player(level);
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
    if (solution.exit)
        judgement.luckPercent = LuckPercent(player, 3 * MoveCount(*solution.exit));
    if (solution.gold)
        judgement.things = player.ThingsUsedBy(*solution.gold);
    return judgement;
}

} // namespace warren
