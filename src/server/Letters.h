#pragma once

#include "server/Call.h"
#include "server/Players.h"

#include <optional>
#include <string>

// What players get by mail: a link that proves that the letter has reached them.
//
// Anybody can name any address, so a letter answers the one who asked, and takes nothing from others:
// - A confirmation is for the account whose password its reader gives, whoever else has begun one with the address and
//   had letters written there. Only a letter that was read gives an account its address.
// - A new password is for the account that the letter names: that of whoever has confirmed the address, and each that
//   was begun with it and that nobody plays any more. Whoever asks where he is logged in gets the one for his own. It
//   gives nobody the address. Whoever changes his password in the game needs none of them any more.
// - A new address is for the account whose password was given.
// - Whoever merely asks for a letter leaves the earlier links as they are. They end once the player has read one,
//   or has given his password for a change to another address. Who signs up with another one only ends those to a new
//   password: whoever reads at the one before could be somebody else.
namespace warren::Letters {

enum class Purpose { ConfirmEmail, ChangeEmail, NewPassword };

// Whose account a letter is about, so that its reader can tell his own from those that others have begun with his
// address.
std::string About(const Call& call, const Player& player, const std::string& email);

// To an address that may not be the player's yet.
void Send(Call& call, const Player& player, Purpose purpose, const std::string& email);

// That there is news in the game, which is for the caller to see to that the player wants. One such letter waits for
// him, however much there is, until he looks.
void SendNews(const Call& call, const Player& player);
void RemoveNews(const Call& call);

struct Reader {
    std::string user;
    std::string email; // where he has read it
    bool isOwn;        // he has asked for it where he plays
};

// Whoever the token in the call's path was written for. None when it doesn't count, or no longer.
std::optional<Reader> FindReader(const Call& call, Purpose purpose);

// The links that he has got lead nowhere any more.
void EndLinks(const Call& call, const std::string& userId);
void EndLinks(const Call& call, const std::string& userId, Purpose purpose);
// But for those that he reads at this address: one may be on its way to him.
void EndLinksElsewhere(const Call& call, const std::string& userId, const std::string& email);

// The one that would confirm this address of his, with its links.
void Withdraw(const Call& call, const std::string& userId, const std::string& email);

// Letters tell a name and an address. Those of somebody who has left are thrown away.
void RemoveAll(const Call& call, const User& user);

// The same with those that lead nowhere any more.
void RemoveOld(Database& data, const Mailbox& mailbox);

} // namespace warren::Letters
