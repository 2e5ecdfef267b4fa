#pragma once

#include "server/Call.h"

#include <cstdint>
#include <string>

// Who takes how much of the disk. Whatever a call leaves there, in whichever table, counts as his who asked; those who
// count as one person share what they take. When all is taken, whoever takes most makes way.
namespace warren::Room {

// At the end of each call, of which nothing stays when there is no room for it. `most` is for all, in bytes.
void Settle(const Call& call, int64_t most);

// A guest who has just come.
void MoveIn(const Call& call, const std::string& userId);

// What this call has left until now counts as his, since a stranger has asked.
void Charge(const Call& call, const std::string& userId);

// Among the users from the one id to the other. Guests who have stayed away for longer than they were here may never
// come back: until they do, they count as those who have only been here once. A crowd of them would fill the room for
// good.
void LetGoOfStrays(Database& data, const std::string& first, const std::string& last);

// For whoever comes: a guest who counts as one with him, and has done nothing since he came.
void RemoveIdleNeighbour(const Call& call);

} // namespace warren::Room
