#pragma once

#include "backend/records/LevelUpInfo.h"
#include "backend/records/Login.h"
#include "server/Call.h"
#include "server/Players.h"

#include <cstdint>
#include <string>
#include <vector>

// Every few levels that a player has won bring him to a higher level of his own, where a present waits.
namespace warren::LevelUps {

// How many levels a player has won.
int32_t WinsOf(const Call& call, const std::string& userId);

// The level of whoever has won so many. It begins at 1.
PlayerLevel After(int32_t wins);

// Of whoever asks.
int32_t LevelOf(const Call& call);

// How many more he has to win for it.
int32_t WinsUntil(const Call& call, int32_t level);

// To whoever asks, for the level that he has reached. Anybody could build levels for himself and win them without end,
// so those that are too many for a day come on the next ones, once he comes back. It is for the caller to save him.
void GivePresents(const Call& call, Player& player);

// Until he claims them; the lowest level first.
std::vector<LevelUpInfo> Waiting(const Call& call);

} // namespace warren::LevelUps
