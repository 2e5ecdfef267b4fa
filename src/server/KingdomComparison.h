#pragma once

#include "backend/records/Kingdom.h"
#include "server/Call.h"

// Compares the kingdom that administrators edit with the published one.
namespace warren::KingdomComparison {

PlayersKingdom WithPlayers(const Call& call, const Kingdom& kingdom);

} // namespace warren::KingdomComparison
