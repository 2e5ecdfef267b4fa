#pragma once

#include "server/Call.h"
#include "server/Players.h"

#include <string>

// What a player proves with his password. Whoever guesses is slowed down, but never the owner.
namespace warren::Passwords {

// While others go on.
std::string Hash(const Call& call, const std::string& password);

// Throws a refusal when it is wrong, or when there have been too many wrong ones. The address as it is stored.
std::string FindOwner(const Call& call, const std::string& email, const std::string& password);

// A guest has none to give.
void CheckOwn(const Call& call, const Player& player, const std::string& password);

} // namespace warren::Passwords
