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

// Only whoever has confirmed an address keeps it from others: anybody can sign up with it.
bool IsTaken(const Call& call, const std::string& email, const std::string& userId = {});

// In the form in which it is stored.
std::string CheckEmail(const std::string& sent);

void CheckIsFree(const Call& call, const std::string& email);

// The same for whoever wants an address that isn't his, and would learn whose are taken by asking for many. A school
// can sign up at once: nobody's first one counts, if he gets it.
void CheckMayHave(const Call& call, const std::string& email);

// Refuses a password, hashed with the address, that another one who has or has begun an account with it has: it
// wouldn't tell whose account is meant.
void CheckIsOnlyHis(const Call& call, const std::string& email, const std::string& password, const std::string& userId);

// Empty for a stranger, and for whoever has an account.
std::string GuestWhoAsks(const Call& call);

// Where very many have come nobody is turned away: one who makes guests without end would keep his whole school out.
// But each waits a moment, and one of those who have only come makes way.
void LetIn(const Call& call);

} // namespace warren::Accounts
