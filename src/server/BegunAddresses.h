#pragma once

#include "server/Call.h"
#include "server/Players.h"

#include <string>
#include <utility>
#include <vector>

// With which somebody has begun his account, until he has read a letter. He may have mistyped any of them, so he logs
// in with each, and each letter counts; the last one stands in his record. An account that is confirmed has one
// address.
namespace warren::BegunAddresses {

bool Has(const Call& call, const User& user, const std::string& email);

// From now on his last one is this. For the caller to save, with the password for it.
void Change(const Call& call, Player& player, const std::string& email);

// Whoever has corrected his address leaves it to another who corrects his to it, and has the same password: that of
// their class.
void LeaveTo(const Call& call, const std::string& name, const std::string& email, const std::string& password);

// He has read a letter at this one, also when his account had another: from now on it is the only one. For the caller
// to save.
void Settle(const Call& call, Player& player, const std::string& email);

// A new password of his, stretched for each address while others go on. None for whoever has only one.
using HashByAddress = std::vector<std::pair<std::string, std::string>>;
HashByAddress Stretch(const Call& call, const std::string& userId, const std::string& password);
void SetPasswords(const Call& call, const std::string& userId, const HashByAddress& hashes);

} // namespace warren::BegunAddresses
