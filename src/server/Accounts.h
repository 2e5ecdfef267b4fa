#pragma once

#include "server/Call.h"

#include <string>
#include <vector>

// The rules for an account's e-mail address, player name and password.
namespace warren::Accounts {

// Returns the name in the form in which it is stored. Throws a refusal if it is invisible, too long or an e-mail
// address, or if it has characters that would format the text around it.
std::string CheckName(const std::string& sent);

// Throws a refusal if the password is too short, too long or easy to guess.
void CheckNewPassword(const std::string& password, const std::string& name, const std::string& email);

// Returns the address in the form in which it is stored. Throws a refusal if it isn't a valid e-mail address.
std::string CheckEmail(const std::string& sent);

// Ids of the accounts with this stored address. There may be several: until January 2027 accounts could share an
// address.
std::vector<std::string> WithEmail(const Call& call, const std::string& email);

// Throws a refusal if an account already uses the address.
void CheckIsFree(const Call& call, const std::string& email);

// Makes `email` the account's address. Call this when the player has opened a link in an e-mail sent to it.
void ProveEmail(const Call& call, const std::string& userId, const std::string& email);

} // namespace warren::Accounts
