#pragma once

#include "backend/records/PlayLevel.h"
#include "backend/records/UserLevelData.h"
#include "level/Level.h"
#include "server/Call.h"

#include <optional>
#include <string>

// The levels, and what each player has done in them.
namespace warren::LevelRecords {

// As players get it: without the author's solution. Throws a refusal (404) when it is gone.
Level Published(const Call& call, const std::string& levelId);

// The newest content, which only its author and administrators see. Throws a refusal for everybody else.
Level Draft(const Call& call, const std::string& levelId);
void SaveDraft(const Call& call, Level level);
// Of the content that players have.
std::optional<int32_t> PublishedHash(const Call& call, const std::string& levelId);
// Players get the draft as it is now, or nothing any more.
void PublishDraft(const Call& call, const std::string& levelId);
void Withdraw(const Call& call, const std::string& levelId);

// The same two for lists, which have room for a name and a few figures: without content and rounds.
Level ListedPublished(const Call& call, const std::string& levelId);
Level ListedDraft(const Call& call, const std::string& levelId);

// The same of one that somebody has played. What he did there counts, though its author may have withdrawn or deleted
// it meanwhile: then it has another id.
Level ListedPlayed(const Call& call, const std::string& levelId);

// What others have of his levels, or of one of them, before those go: their visits, rounds and news. Thousands may have
// played it, and everybody would wait, so it goes in portions. False once nothing is left.
bool DeleteDependentBatch(Database& data, const std::string& owner, const std::string& levelId = {});

// Those that were deleted so long ago that nobody is in them any more.
void ForgetGone(Database& data);

// Its author's own round. None when it doesn't fit the published content, or was found not to win.
std::optional<UserLevelReplay> Hint(const Call& call, const std::string& levelId);

// Makes the record at the first play, since without its id the client never reports anything.
UserLevelData OfPlayer(Database& data, const std::string& userId, const std::string& levelId);

// By level.
OrderedMap<UserLevelData> AllOfPlayer(Database& data, const std::string& userId);

// So many lie in each level.
inline constexpr int32_t GoldPieces = 3;
// Those that the player has found.
int32_t CountGold(const UserLevelData& levelData);
// In all levels that there are.
int32_t CountGold(Database& data, const std::string& userId);

// The level as whoever asks is about to play it.
PlayLevelResponse Play(const Call& call, const std::string& levelId);

} // namespace warren::LevelRecords
