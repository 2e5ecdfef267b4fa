#pragma once

#include "backend/records/PlayLevel.h"
#include "backend/records/UserLevelData.h"
#include "level/Level.h"
#include "server/Call.h"

#include <optional>
#include <string>

// Stores the levels, and what each player has done in them.
namespace warren::LevelRecords {

// The level as players get it, without the author's solution. Throws a refusal (404) if it isn't published.
Level Published(const Call& call, const std::string& levelId);

// The newest version of the level. Throws a refusal unless the caller is its author or an administrator.
Level Draft(const Call& call, const std::string& levelId);
void SaveDraft(const Call& call, Level level);
// Hash of the published content. Empty if the level isn't published.
std::optional<int32_t> PublishedHash(const Call& call, const std::string& levelId);
// Makes the draft the published version.
void PublishDraft(const Call& call, const std::string& levelId);
void Withdraw(const Call& call, const std::string& levelId);

// Shorter records for lists, without content and recorded rounds.
Level ListedPublished(const Call& call, const std::string& levelId);
Level ListedDraft(const Call& call, const std::string& levelId);

// A level that the player has played, for lists. Also finds levels that have been withdrawn or deleted. For a deleted
// level, returns its placeholder, whose id is "gone." and the level's id.
Level ListedPlayed(const Call& call, const std::string& levelId);

// Deletes a batch of what other players have from the owner's levels, or from one of them: visits, recorded rounds and
// notifications. Returns false once nothing is left. Thousands may have played a level, and deleting all at once would
// block other requests.
bool DeleteDependentBatch(Database& data, const std::string& owner, const std::string& levelId = {});

// Deletes the placeholders of levels that were deleted a week ago.
void ForgetGone(Database& data);

// The author's own round. Empty if it doesn't belong to the published content, or if the hint tester has seen it fail.
std::optional<UserLevelReplay> Hint(const Call& call, const std::string& levelId);

// The player's record of a level. Creates it at the first visit, because clients need its id to report rounds.
UserLevelData OfPlayer(Database& data, const std::string& userId, const std::string& levelId);

// All records of the player, by the level's id.
OrderedMap<UserLevelData> AllOfPlayer(Database& data, const std::string& userId);

// Number of gold pieces in each level.
inline constexpr int32_t GoldPieces = 3;
// Number of gold pieces that the player has found in a level.
int32_t CountGold(const UserLevelData& levelData);
// Number of gold pieces that the player has found in all levels, including deleted ones.
int32_t CountGold(Database& data, const std::string& userId);

// The published level with the caller's record. Without a login there is no record.
PlayLevelResponse Play(const Call& call, const std::string& levelId);

} // namespace warren::LevelRecords
