#pragma once

#include "level/UserLevelReplay.h"
#include "server/Call.h"

#include <optional>
#include <string>

namespace warren {

struct Level;
struct UserLevelSession;

// The rounds that show players how a level is won: its author's own, until a player finds a better way.
namespace Hints {

// None for a level without a hint.
std::optional<UserLevelReplay> Find(const Call& call, const std::string& levelId);

// Keeps the best won round of the session when it beats the hint there is.
void Consider(const Call& call, const Level& level, const UserLevelSession& session);

// We can't play rounds ourselves, so a player's round is trusted until it fails for somebody. The answer is the hint
// that remains; none when this was the author's.
std::optional<UserLevelReplay> Drop(const Call& call, const std::string& replayId);

} // namespace Hints

} // namespace warren
