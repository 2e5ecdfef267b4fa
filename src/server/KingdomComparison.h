#pragma once

#include "backend/records/Kingdom.h"
#include "server/Call.h"

// What administrators are told of the difference between their kingdom and that of the players.
namespace warren::KingdomComparison {

PlayersKingdom WithPlayers(const Call& call, const Kingdom& kingdom);

} // namespace warren::KingdomComparison
