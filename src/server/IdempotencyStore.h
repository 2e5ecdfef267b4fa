#pragma once

#include "server/Call.h"

#include <functional>
#include <string>

// Keeps the responses to requests that mustn't be carried out twice. If a client gets no response, it sends the request
// again with the same id, and gets the stored response.
namespace warren::IdempotencyStore {

// Whether there is a stored response to this request.
bool IsRepeated(const Call& call);

// Returns the stored response, with the player's current inventory. If there is none, runs `work`, and stores its
// response in the same transaction.
std::string Once(Call& call, const std::function<std::string()>& work);

// Whether the request with this id, whose response the client never got, was carried out. A request that hasn't arrived
// yet is cancelled for good, because the player is told that it failed.
bool ResolveOrCancel(const Call& call, const std::string& requestId);

void ForgetOld(Database& data);

} // namespace warren::IdempotencyStore
