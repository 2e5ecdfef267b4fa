#pragma once

#include "backend/records/UserLevelData.h"
#include "server/Players.h"

// How many tries a player has for levels that aren't won yet. Each day starts with the full number.
namespace warren::Plays {

// Uses up a try, unless the level is already won. Throws a refusal if there is none left. The game then offers more
// tries.
void Take(Player& player, const UserLevelData& levelData);

// Gives back the try that Take() has used up. Call this when the player wins, because only lost rounds use up tries.
void GiveBack(Player& player);

// Resets the number of tries to that of a new day.
void Refill(Player& player);

// Daily limit for presents that are found in levels of other players, because two accounts could build and win levels
// for each other. Levels have no presents while HasPresents() is false.
bool HasPresents(Player& player);
void TakePresent(Player& player);

constexpr int32_t GoldForPiece = 10;

// Pays for gold pieces that were found in levels of other players, up to a daily limit. The rest is paid on later days.
// Returns how much gold is still unpaid.
int32_t PayGold(Player& player, int32_t count);

} // namespace warren::Plays
