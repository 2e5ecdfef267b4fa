#pragma once

#include "server/Call.h"

#include <functional>
#include <string>

// What was answered to calls that mustn't be done twice, for a client that never got it. It gives each request an id,
// and asks again with the same one.
namespace warren::IdempotencyStore {

// Whether this very request was answered before.
bool IsRepeated(const Call& call);

// The answer of before as it is by now, or that of the work, which is kept together with what the work has changed.
std::string Once(Call& call, const std::function<std::string()>& work);

// Whether a request was done whose answer the client never got. One that hasn't come by now never counts, however late
// it comes: the player is told that it came to nothing.
bool ResolveOrCancel(const Call& call, const std::string& requestId);

void ForgetOld(Database& data);

} // namespace warren::IdempotencyStore
