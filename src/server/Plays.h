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

} // namespace warren::Plays
