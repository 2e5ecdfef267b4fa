#pragma once

#include "server/Call.h"
#include "server/Players.h"

#include <string>

// Checks passwords and limits how fast they can be guessed. Tries are counted for each account and network, but
// separately on a device where the player has logged in, so that others can't lock the player out there.
namespace warren::Passwords {

// The refusal for a wrong password.
inline constexpr const char* Wrong = "Errors/WRONG_PASSWORD";

// Hashes a new password for storage. Releases the database lock for some 40 ms, so records that the caller has read
// before may be out of date.
std::string Hash(const Call& call, const std::string& password);

// The stored hash of a player; empty for a guest.
std::string Stored(const Call& call, const std::string& userId);

// Stores a new password. Logs out all other devices, and ends the links in the player's e-mails.
void Replace(const Call& call, const std::string& userId, const std::string& hash);

// Remembers that the player has logged in on the device of this request.
void RememberDevice(const Call& call, const std::string& userId);

// The id of the account with this stored e-mail address and this password. Empty if the password is wrong. Throws a
// refusal after too many tries.
std::string FindAccount(const Call& call, const std::string& email, const std::string& password);

// Throws a refusal unless this is the player's password. A guest's password is empty.
void Check(const Call& call, const Player& player, const std::string& password);

} // namespace warren::Passwords
