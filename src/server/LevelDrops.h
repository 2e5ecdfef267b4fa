#pragma once

#include "backend/records/PlayLevel.h"
#include "server/Call.h"

#include <string>
#include <string_view>

namespace warren {

// Gems and presents in levels. One in five levels of other players has a present, until the player has taken it or
// skips the level. Gems and presents that are part of a level can be taken once.
namespace LevelDrops {

// Adds a present to the response's copy of the level if the player gets one here, and removes a gem that the player has
// already taken. Releases the database lock for a moment, so records that the caller has read before may be out of
// date.
void Lay(const Call& call, PlayLevelResponse& response, bool mayHoldPresent);

// Whether the server has added a present to the level for this player. Presents that are part of the level don't count.
bool HasLain(const Level& level, const UserLevelData& record);

// Removes a present that is part of the level if the player has already taken it, or if no rewards are published.
void RemoveUnavailableReward(const Call& call, PlayLevelResponse& response);

// The id under which `claims` stores a gem or present that the player has taken.
std::string ClaimId(const std::string& recordId, std::string_view object);

} // namespace LevelDrops

} // namespace warren
