#pragma once

#include "server/Call.h"
#include "server/Players.h"

#include <string>

// What a player proves with his password. Whoever guesses is slowed down, but never the owner.
namespace warren::Passwords {

// What is thrown for one that isn't right.
inline constexpr const char* Wrong = "Errors/WRONG_PASSWORD";

// For an account with the address, while others go on. Whoever begins one is found by it, however many others have done
// so.
std::string Hash(const Call& call, const std::string& password, const std::string& email);

// Whoever has given his password here isn't held up by others who guess it.
void NotePlaces(const Call& call, const std::string& userId);

// He has read a letter with a new one here: what was tried here before doesn't count any more, whoever guesses
// elsewhere.
void ForgiveTriesHere(const Call& call, const std::string& email);

// Whether the request comes from a device on which he is logged in, or has given his password lately.
bool IsHisDevice(const Call& call, const std::string& userId);

// Whether he has given his password lately on this device, or in this network.
bool IsKnownHere(const Call& call, const std::string& userId);

// The hash of his own; empty for nobody.
std::string Stored(const Call& call, const std::string& userId);
// The same for one of the addresses with which he has begun his account.
std::string Stored(const Call& call, const std::string& userId, const std::string& email);

// All of these throw a refusal when it is wrong, or when there have been too many wrong ones for the account.
void Check(const Call& call, const std::string& userId, const std::string& password);

// The same, but a wrong one is an answer.
bool IsOf(const Call& call, const std::string& userId, const std::string& password);

// Whose it is, of those whom the address means. The address as it is stored. A family may share it: whoever has begun
// an account with it is known by it from then on, also when another has confirmed it.
std::string FindOwner(const Call& call, const std::string& email, const std::string& password);

// The same for the reader of a letter to the address, with the hash for it, too. Somebody else may have begun the
// account that it was written for.
std::string FindBeginner(const Call& call, const std::string& email, const std::string& writtenFor,
                         const std::string& password, const std::string& hash);

// A guest has none to give, unless he has just signed up.
void CheckOwn(const Call& call, const Player& player, const std::string& password);

} // namespace warren::Passwords
