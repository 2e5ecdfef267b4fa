#pragma once

#include "server/Call.h"

#include <string>
#include <string_view>

// Who counts as one, for whatever is counted by person: places in lists, prizes, what newcomers give.
//
// Anybody can be many guests, or have an account for each address that his letters reach him by. So all guests of a
// network are one, and whoever makes an account there stays one with them until the next day, when it is his own.
// Accounts that share a mailbox never part: m.e+1@example.org is me@example.org. Letters may take weeks to reach a
// class, so whoever comes back and wins on another day is one only with some of his network. But together they are
// never more than a few, or somebody could be as many as he likes without any mailbox.
//
// SQL finds the same in the column `house` of the table room; who isn't there is himself.
namespace warren::Persons {

// What all who count as one with him have in common: his own id, when he is the only one.
std::string Of(const Call& call, const std::string& userId);

// The same of a guest who comes with this request. Empty when he is one of his own.
std::string OfNewcomer(const Call& call);

// The accounts of yesterday, among the users from the one id to the other, become persons of their own.
void Part(Database& data, const std::string& first, const std::string& last);

} // namespace warren::Persons
