#pragma once

#include "backend/records/PlayLevel.h"
#include "server/Call.h"

#include <string>
#include <string_view>

namespace warren {

// In one of five levels of other players a present lies on the way, until the player has taken it or skips the level.
// A gem that the builder has hidden is there to be taken once. So is the present that administrators have laid into one
// of the game's own levels.
namespace LevelDrops {

// Into the copy of the level that is sent. Others go on meanwhile, so what was read before may have changed.
void Lay(const Call& call, PlayLevelResponse& response, bool mayHoldPresent);

// Whether there was one for him; what lay in the level itself is counted there.
bool HasLain(const Level& level, const UserLevelData& record);

// When he has had it, or administrators have withdrawn all that it could hold.
void RemoveVainReward(const Call& call, PlayLevelResponse& response);

// What was found in a level, a gem or the present, is remembered under this id once the player has it.
std::string ClaimId(const std::string& recordId, std::string_view object);

} // namespace LevelDrops

} // namespace warren
