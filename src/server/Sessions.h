#pragma once

#include "server/Database.h"
#include "server/HttpMessages.h"

#include <string>
#include <string_view>

// Logins. The session of an account ends after 90 days without use. A guest's session never ends, because a guest can't
// log in again.
namespace warren::Sessions {

// Starts a session, and returns its cookie. If the player has a hundred sessions, the new one replaces an earlier one
// on the same device, or else the oldest.
std::string Begin(Database& data, const std::string& userId, const std::string& hashedDevice);

// Ends sessions of accounts that weren't used for 90 days.
void EndOld(Database& data);

// The id of the player who sent the request. Empty without a login. For a request without a cookie, returns the guest
// of its device: a failed login removes the guest's cookie, and the game must still go on.
std::string FindUserId(Database& data, const IncomingRequest& request);

// Ends the request's session, and the player's other sessions on the same device, because somebody may have copied the
// device's files.
void End(Database& data, const IncomingRequest& request);
// Ends all sessions of the player except for the request's own.
void EndOthers(Database& data, const IncomingRequest& request, const std::string& userId);

} // namespace warren::Sessions
