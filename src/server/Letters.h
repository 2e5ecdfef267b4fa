#pragma once

#include "server/Call.h"
#include "server/Players.h"

#include <optional>
#include <string>

// What players get by mail: a link that proves that the letter has reached them.
namespace warren::Letters {

enum class Purpose { ConfirmEmail, ChangeEmail, NewPassword };

// To an address that may not be the player's yet. The letter before, for the same purpose, leads nowhere any more.
void Send(const Call& call, const Player& player, Purpose purpose, const std::string& email);

struct Reader {
    std::string user;
    std::string email; // where he has read it
};

// Whoever the token in the call's path was written for; it counts once. None when it doesn't, or no longer.
std::optional<Reader> TakeReader(const Call& call, Purpose purpose);

} // namespace warren::Letters
