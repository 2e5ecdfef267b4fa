#pragma once

#include "backend/records/UserLevelData.h"
#include "server/Players.h"

// How often a player may try levels that he hasn't won yet. Each day begins with all plays again.
namespace warren::Plays {

// Throws the refusal that offers more when none is left.
void Take(Player& player, const UserLevelData& levelData);

// For a level that has been won: only failing costs plays.
void GiveBack(Player& player);

// As many as a day begins with.
void Refill(Player& player);

// What is found in levels of others counts only so often a day: two accounts could build and win levels for each other.
// Where there is no present left for today none lies there.
bool HasPresents(Player& player);
void TakePresent(Player& player);

constexpr int32_t GoldForPiece = 10;

// For pieces of gold that were found there. Those that are too many are paid on the next days, once he comes back:
// gives the gold that waits for them.
int32_t PayGold(Player& player, int32_t count);

} // namespace warren::Plays
