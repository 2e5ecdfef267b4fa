#pragma once

#include "server/Call.h"

#include <cstdint>
#include <string>

// Disk quotas. A guest may use 16 MB and an account 64 MB; beyond that his oldest rounds, reports and logs are deleted.
//
// When three quarters of the disk space for all players are used, this is deleted until they aren't any more: guests
// who have done nothing, then the oldest rounds and reports of all players, and once a day guests who came on a single
// day and have been away for a month. Levels, wins and coins of anybody else are never deleted. What still doesn't fit
// is refused: first large things from a network that uses a quarter, in the last eighth all large things, at the end
// all.
namespace warren::Room {

// Charges the player for what his call has stored; to be called at its end. Throws a refusal when it doesn't fit, and
// then nothing of the call stays. `most` is for all players, in bytes. Administrators have no quota.
void Settle(const Call& call, int64_t most);

// Opens the account of a new guest.
void MoveIn(const Call& call, const std::string& userId);

// Deletes guests who came on a single day and have been away for a month, the largest first, while space is short.
void RemovePassersBy(Database& data, int64_t most);

} // namespace warren::Room
