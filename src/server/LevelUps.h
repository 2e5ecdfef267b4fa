#pragma once

#include "backend/records/LevelUpInfo.h"
#include "backend/records/Login.h"
#include "server/Call.h"
#include "server/Players.h"

#include <cstdint>
#include <string>
#include <vector>

// Player levels. Every five wins raise the player's level, and each new level brings a present.
namespace warren::LevelUps {

// How many levels a player has won.
int32_t WinsOf(const Call& call, const std::string& userId);

// The player level after a number of wins. Player levels start at 1.
PlayerLevel After(int32_t wins);

// The caller's player level.
int32_t LevelOf(const Call& call);

// How many more levels the caller must win to reach the player level.
int32_t WinsUntil(const Call& call, int32_t level);

// Lets the caller claim the presents of new player levels: at most 12 levels a day, because players could build levels
// for themselves and win them without end. Presents of further levels follow on later days. The caller must save the
// player.
void GivePresents(const Call& call, Player& player);

// Presents that the caller hasn't claimed yet, the lowest player level first.
std::vector<LevelUpInfo> Waiting(const Call& call);

} // namespace warren::LevelUps
