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

// That there is news in the game, which is for the caller to see to that the player wants. One such letter waits for
// him, however much there is, until he looks.
void SendNews(const Call& call, const Player& player);
void RemoveNews(const Call& call);

struct Reader {
    std::string user;
    std::string email; // where he has read it
};

// Whoever the token in the call's path was written for. None when it doesn't count, or no longer.
std::optional<Reader> FindReader(const Call& call, Purpose purpose);

// The same, and it doesn't count again.
std::optional<Reader> TakeReader(const Call& call, Purpose purpose);

// Letters tell a name and an address. Those of somebody who has left are thrown away.
void RemoveAll(const Mailbox& mailbox, const std::string& userId);

// The same with those that lead nowhere any more.
void RemoveOld(Database& data, const Mailbox& mailbox);

} // namespace warren::Letters
