#pragma once

#include "level/UserLevelReplay.h"
#include "server/Call.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace warren {

struct Level;
struct UserLevelSession;

// Recorded rounds that show players how a level is won. The author's own round is the hint until a player finds a
// better way. Clients can fake a win, so a player's round is only shown after the hint tester has played it:
//
//     Consider -> NextUntested -> the tester plays it -> Accept or Reject
//
// If the author's round itself fails, the tester plays what other players have won, to find out whether the level can
// be won: see ConsiderAnyWin.
namespace Hints {

// The level's hint for the caller. Empty if the level has none.
std::optional<UserLevelReplay> Find(const Call& call, const std::string& levelId);

// Queues the session's best won round for the tester, without its long pauses. Does nothing unless the round is better
// than the hint.
void Consider(const Call& call, const Level& level, const UserLevelSession& session);

// Queues the author's winning round for the tester, without its long pauses. Does nothing if it has no long pauses.
void ConsiderAuthors(const Call& call, const Level& level);

// Queues the latest wins of several players for the tester, even if they aren't better than the hint. Does nothing if
// the tester has already seen a win of the current content.
void ConsiderAnyWin(const Call& call, const std::string& levelId);

struct Untested {
    std::string level;
    UserLevelReplay round;
};

// The next round to test. `levelId` limits the search to a level, and `roundId` to a round, which may have been tested
// before. Both can be empty.
std::optional<Untested> NextUntested(const Call& call, std::string_view levelId, std::string_view roundId);

// Handles the tester's report that a round wins, and which grounds it touches. Makes the round the level's hint if it
// is better than the current hint. Returns the round. Empty if the round was deleted, or if its level has changed.
std::optional<UserLevelReplay> Accept(const Call& call, const std::string& roundId, std::vector<std::string> groundIds);

// Handles the tester's report that a round fails, and deletes the round. Returns the id of its level. Empty if it isn't
// a player's round.
std::string Reject(const Call& call, const std::string& roundId);

// Handles the caller's report that a hint has failed. Returns the hint that the caller gets instead. Empty if the
// author's hint has failed: then the caller gets a refund. Other players keep the hint, because the caller may be
// wrong.
std::optional<UserLevelReplay> Replace(const Call& call, const std::string& roundId);

} // namespace Hints

} // namespace warren
