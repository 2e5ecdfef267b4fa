#pragma once

#include "server/Database.h"

#include <string>

// Which players follow which. Updates the counts in the records of both players.
namespace warren::Follows {

// Returns false if the player was already followed.
bool Begin(Database& data, const std::string& follower, const std::string& followed);
void End(Database& data, const std::string& follower, const std::string& followed);

// Ends a batch of a player's follows, before the account is deleted. Returns false if there are none left.
bool EndBatch(Database& data, const std::string& userId);

} // namespace warren::Follows
