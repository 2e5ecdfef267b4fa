#pragma once

#include "server/Call.h"
#include "server/Players.h"

#include <string>

// What players get by mail: a link that proves that the letter has reached them.
namespace warren::Letters {

enum class Purpose { ConfirmEmail, NewPassword };

// The one before, for the same purpose, leads nowhere any more.
void Send(const Call& call, const Player& player, Purpose purpose);

// Whoever the token in the call's path was written for; it counts once. Empty when it doesn't, or no longer.
std::string TakeReader(const Call& call, Purpose purpose);

} // namespace warren::Letters
