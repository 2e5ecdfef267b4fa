#pragma once

#include "backend/records/LevelUpInfo.h"
#include "server/Call.h"

#include <cstdint>
#include <vector>

// Every few levels that a player has won bring him to a higher level of his own, where a present waits.
namespace warren::LevelUps {

// Of whoever asks. It begins at 1.
int32_t LevelOf(const Call& call);

// Whoever asks has won one for the first time, and his record says so.
void CountWin(const Call& call);

// Until he claims them; the lowest level first.
std::vector<LevelUpInfo> Waiting(const Call& call);

} // namespace warren::LevelUps
