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

// The rounds that show players how a level is won: its author's own, until a player finds a better way. They cost, and
// anybody can make up a win, so a player's round waits until the hint tester has seen it win:
//
//     Consider -> NextUntested -> the tester plays it -> Accept or Reject
//
// When the author's round itself fails, whatever else has won tells whether the level can be won: see ConsiderAnyWin.
namespace Hints {

// For whoever asks. None for a level without a hint.
std::optional<UserLevelReplay> Find(const Call& call, const std::string& levelId);

// Keeps the best won round of the session for the tester when it would beat the hint there is, without the time in
// which its player did nothing.
void Consider(const Call& call, const Level& level, const UserLevelSession& session);

// The same for the round of whoever publishes the level, who may have looked at it for long before he began.
void ConsiderAuthors(const Call& call, const Level& level);

// Keeps the latest wins of several players for the tester, however good they are, unless he has seen one already.
void ConsiderAnyWin(const Call& call, const std::string& levelId);

struct Untested {
    std::string level;
    UserLevelReplay round;
};

// The one that has waited longest, of whoever has fewest in the line. Either id narrows the choice unless it is empty;
// that of a round finds one that has been tested, too.
std::optional<Untested> NextUntested(const Call& call, std::string_view levelId, std::string_view roundId);

// The tester has seen the round win and touch these grounds: from now on players get it. None when no such round waits.
std::optional<UserLevelReplay> Accept(const Call& call, const std::string& roundId, std::vector<std::string> groundIds);

// The tester has seen it fail. The answer is its level; empty when it isn't a player's round.
std::string Reject(const Call& call, const std::string& roundId);

// It failed for whoever asks, who may be wrong: others still get it. The answer is the hint that remains for him; none
// when this was the author's, for which he gets back what he has paid.
std::optional<UserLevelReplay> Replace(const Call& call, const std::string& roundId);

} // namespace Hints

} // namespace warren
