#pragma once

#include "server/Call.h"

#include <cstdint>
#include <string>

// Who takes how much of the disk. Whatever a call leaves there, in whichever table, counts as his who asked; guests of
// one network share what they take, since anybody can be many guests. When all is taken, whoever takes most makes way.
namespace warren::Room {

// At the end of each call, of which nothing stays when there is no room for it. `most` is for all, in bytes.
void Settle(const Call& call, int64_t most);

// A guest who has just come. He shares with those of his network.
void MoveIn(const Call& call, const std::string& userId);

// With whom he shares: all of one house may be one. Himself if it's nobody.
std::string HouseOf(const Call& call, const std::string& userId);

// He has confirmed his address, and shares with nobody any more.
void MoveOut(const Call& call, const std::string& userId);

} // namespace warren::Room
