#pragma once

#include "server/Database.h"
#include "server/HttpMessages.h"

#include <string>
#include <string_view>

// Who is logged in. The session of a guest never ends, since nothing else knows him; that of an account does when it
// has not been used for long.
namespace warren::Sessions {

// The cookie that proves the login. Once the player has many, it takes the place of his earlier one on that device, or
// else of his oldest.
std::string Begin(Database& data, const std::string& userId, const std::string& hashedDevice);

void EndOld(Database& data);

// The user's id, empty for a stranger. Without a cookie it is the guest of the device: a mistyped password costs a
// guest his cookie, but not his game.
std::string FindUserId(Database& data, const IncomingRequest& request);

// With all others of the player that were begun on the same device: somebody may have copied its files.
void End(Database& data, const IncomingRequest& request);
void EndOthers(Database& data, const IncomingRequest& request, const std::string& userId);

} // namespace warren::Sessions
