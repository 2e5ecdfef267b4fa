#pragma once

#include "server/Call.h"

#include <string>

// What holds for an account, whoever makes or changes it.
namespace warren::Accounts {

// As it is kept. What can't be seen in a name would turn the text around it, or make two look alike. Everybody reads
// it, so it is no address.
std::string CheckName(const std::string& sent);

// Nor is it the password, which takes a moment to find out.
void CheckIsNotPassword(const Call& call, const std::string& name);

// Until its owner has read a letter, a password alone tells whose an account is, and anybody may try some.
void CheckNewPassword(const std::string& password, const std::string& name, const std::string& email);

// In the form in which it is stored.
std::string CheckEmail(const std::string& sent);

// Throws a refusal when another account has confirmed the address. Until then several may have signed up with it.
void CheckIsFree(const Call& call, const std::string& email);

// For `CheckIsOnlyHis`, whose answer tells whose password it is. So it counts as a try, before it takes the processor.
std::string HashNewPassword(const Call& call, const std::string& password, const std::string& email);

// Throws a refusal when another account has the same address and the same password, which is given as its hash: the two
// together tell which account is meant.
void CheckIsOnlyHis(const Call& call, const std::string& email, const std::string& password, const std::string& userId);

// Empty for a stranger, and for whoever has an account.
std::string GuestWhoAsks(const Call& call);

// Where very many have come nobody is turned away, but each waits a moment: one who makes guests without end would keep
// his whole school out.
void LetIn(const Call& call);

} // namespace warren::Accounts
