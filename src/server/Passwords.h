#pragma once

#include "server/Call.h"
#include "server/Players.h"

#include <string>

// Checks passwords and limits how fast they can be guessed. Wrong ones are counted for each address and network. On a
// device where the player has logged in before they are counted separately, so that nobody who guesses can lock him out
// there.
namespace warren::Passwords {

// The refusal for a wrong password.
inline constexpr const char* Wrong = "Errors/WRONG_PASSWORD";

// The form in which a password is stored for an account with this address. Takes some 40 ms, in which other calls run.
std::string Hash(const Call& call, const std::string& password, const std::string& email);

// The stored hash of a player; empty for a guest who hasn't signed up.
std::string Stored(const Call& call, const std::string& userId);

// Remembers the device of this request as one on which the player has logged in.
void NoteDevice(const Call& call, const std::string& userId);

// Whether the player is logged in on the device of this request, or has logged in there before.
bool IsHisDevice(const Call& call, const std::string& userId);

// The id of the account with this address and password. This and the next throw a refusal when the password is wrong,
// or after too many wrong ones.
std::string FindOwner(const Call& call, const std::string& email, const std::string& password);

// For a guest who hasn't signed up the password must be empty.
void CheckOwn(const Call& call, const Player& player, const std::string& password);

// The same, but returns false for a wrong one.
bool IsOwn(const Call& call, const Player& player, const std::string& password);

} // namespace warren::Passwords
