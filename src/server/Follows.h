#pragma once

#include "server/Database.h"

#include <string>

// Who follows whom. The counts in the records of both players follow along.
namespace warren::Follows {

// False when it was so already.
bool Begin(Database& data, const std::string& follower, const std::string& followed);
void End(Database& data, const std::string& follower, const std::string& followed);

// For a player who leaves: a portion of all, until there are none.
bool EndSome(Database& data, const std::string& userId);

} // namespace warren::Follows
