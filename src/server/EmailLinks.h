#pragma once

#include "server/Call.h"
#include "server/Players.h"

#include <optional>
#include <string>

// E-mails to players, each with a link. The link only proves that the reader gets mail at this address, and anyone can
// sign up with any address. So its page also asks for the account's password, or shows a new one.
//
// An account has one e-mail of each kind at most. If the player requests it again for the same address, earlier links
// stay valid, because they may still be on their way.
namespace warren::EmailLinks {

enum class Purpose { ConfirmEmail, ChangeEmail, NewPassword };

// E-mail address, number of wins and name of an account. They help the reader to tell accounts with the same address
// apart.
std::string About(const Call& call, const Player& player, const std::string& email);

// Sends an e-mail with a link. Does nothing if the player already has the same e-mail. Throws a refusal if the player
// has requested too many.
void Send(Call& call, const Player& player, Purpose purpose, const std::string& email);

// Tells the player by e-mail that there is news in the game. The caller must check that the player wants such e-mails.
// Sends no second e-mail until the player has seen the news.
void SendNews(const Call& call, const Player& player);
void RemoveNews(const Call& call);

struct Reader {
    std::string user;
    std::string email; // the address to which the e-mail was sent
};

// Finds the account and address that belong to the link's token in the request's path. Empty if the link has expired.
std::optional<Reader> FindReader(const Call& call, Purpose purpose);

// Deletes the e-mails of a player, and ends their links.
void RemoveAll(const Call& call, const std::string& userId);

// Deletes e-mails whose links have expired, and those about news that the player has seen.
void RemoveOld(Database& data, const Outbox& outbox);

} // namespace warren::EmailLinks
