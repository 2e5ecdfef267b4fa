#pragma once

#include "server/Call.h"
#include "server/Players.h"

#include <optional>
#include <string>

// E-mails to players, each with a link. They prove only that somebody reads at the address, and anybody can sign up
// with any address. So the page behind a link also asks for the account's password, or shows a new one.
//
// An account has one e-mail of each kind, to one address: one new address can be pending. Asking for another e-mail to
// it doesn't end the earlier links, because they may still be on their way.
namespace warren::EmailLinks {

enum class Purpose { ConfirmEmail, ChangeEmail, NewPassword };

// Address, number of wins and name: by these the reader tells accounts with the same address apart.
std::string About(const Call& call, const Player& player, const std::string& email);

void Send(Call& call, const Player& player, Purpose purpose, const std::string& email);

// That there is news in the game, which is for the caller to see to that the player wants. One such letter waits for
// him, however much there is, until he looks.
void SendNews(const Call& call, const Player& player);
void RemoveNews(const Call& call);

struct Reader {
    std::string user;
    std::string email; // where he has read it
};

// The account and the address for which the token in the call's path was made. None when the link has ended.
std::optional<Reader> FindReader(const Call& call, Purpose purpose);

// Deletes the e-mails of a player, and ends their links.
void RemoveAll(const Call& call, const std::string& userId);

// Deletes e-mails whose links have ended, and those with news that the player has seen.
void RemoveOld(Database& data, const Outbox& outbox);

} // namespace warren::EmailLinks
