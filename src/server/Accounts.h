#pragma once

#include "server/Call.h"

#include <string>
#include <vector>

// The rules for accounts: an e-mail address of their own, a name that others may read, a password.
namespace warren::Accounts {

// As it is stored. Throws a refusal for a name that can't be read, that would change the text around it, or that is an
// e-mail address.
std::string CheckName(const std::string& sent);

void CheckNewPassword(const std::string& password, const std::string& name, const std::string& email);

// In the form in which it is stored.
std::string CheckEmail(const std::string& sent);

// The accounts with this stored address. There may be several: until January 2027 accounts could share one.
std::vector<std::string> WithEmail(const Call& call, const std::string& email);

// Throws a refusal if an account has the address.
void CheckIsFree(const Call& call, const std::string& email);

// The player has opened a link in an e-mail to this address, which is the account's from now on.
void ProveEmail(const Call& call, const std::string& userId, const std::string& email);

} // namespace warren::Accounts
