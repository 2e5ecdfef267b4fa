/*
 * Keeps each level as one row of `levels`, with the draft in `json` and the published copy in
 * `published`, which is null while the level isn't public. Two private readers load one of these
 * columns, refuse callers who may not see it and refresh the author. The public functions build on
 * them, and either fetch the long texts or blank them for lists. Functions that replace a column
 * then drop texts that no column refers to any more. Players' visits are rows of `userLevelData`,
 * and move to a placeholder level when the level is deleted.
 */
#include "server/LevelRecords.h"

#include "backend/records/NotificationType.h"
#include "server/LevelTexts.h"
#include "server/Players.h"
#include "server/Secrets.h"
#include "server/StoredRecord.h"

#include <bit>
#include <ctime>

namespace warren::LevelRecords {

namespace {

// Reads a stored level, and adds the author's current name and rabbit.
Level Read(const Call& call, const std::string& json, const std::string& authorId) {
    auto level = FromStored<Level>(json);
    // A level without an owner has no player to look up, so it keeps the author fields that are
    // stored.
    if (!authorId.empty()) {
        const ZiduzezoUser author = Players::PublicView(call, Players::Load(call, authorId));
        level.owner.text = ToJson(author);
        level.ownerRabbit.text = ToJson(author.equippedRabbit);
    }
    return level;
}

// Leaves the hash of the content in `jsonDefinition`, so callers must either fetch the text or
// clear the field.
Level PublishedRecord(const Call& call, const std::string& levelId) {
    Rows rows = call.data.Select("SELECT published, owner FROM levels WHERE id = ? AND published IS NOT NULL", levelId);
    if (!rows.Next())
        throw Refusal{404, "Errors/LEVEL_REMOVED"};
    Level level = Read(call, rows.Text(0), rows.Text(1));
    // Removes the author's win before callers fetch texts, so the recorded round is neither loaded
    // nor sent.
    level.validation.reset();
    return level;
}

// Like `PublishedRecord`, leaves hashes in place of the texts, but keeps the win. A missing level
// is refused with 404 before the caller's rights are checked.
Level DraftRecord(const Call& call, const std::string& levelId) {
    Rows rows = call.data.Select("SELECT json, owner FROM levels WHERE id = ?", levelId);
    if (!rows.Next())
        throw Refusal{404, "Errors/LEVEL_REMOVED"};
    if (rows.Text(1) != call.userId && !Players::IsAdmin(call))
        throw Refusal{400, "Errors/NOT_ALLOWED"};
    Level level = Read(call, rows.Text(0), rows.Text(1));
    // The stored draft doesn't contain this hash, so it is looked up at each reading. `SaveDraft`
    // removes it again.
    level.publishedHash = PublishedHash(call, levelId);
    return level;
}

// Ignores bits above the three gold pieces. For example, mask 13 (binary 1101) & 7 is 5 (binary
// 101), which counts as 2. The cast is needed because `std::popcount` only takes unsigned types.
int32_t CountFound(int32_t goldFoundMask) {
    constexpr uint32_t AllGold = (1u << GoldPieces) - 1;
    return std::popcount(static_cast<uint32_t>(goldFoundMask) & AllGold);
}

// Deletes a batch of recorded rounds: at most 500 or about 4 MB, since a single one can take a megabyte.
bool DeleteRoundBatch(Database& data, const std::string& owner, const std::string& levelId) {
    constexpr int64_t BatchSize = 500;
    constexpr int64_t MostBytes = 4 << 20;
    // `bytes` is a running sum that includes the row itself, so `bytes - size` is what the rows
    // before it take. The first row always passes, even if it alone exceeds the limit; otherwise
    // the caller's loop could stop with rounds left. With rows of 3, 2 and 1 MB, the sums before
    // them are 0, 3 and 5 MB, so the first two are deleted.
    return data.Run("DELETE FROM userLevelSessions WHERE number IN (SELECT number FROM "
                    "(SELECT number, size, sum(size) OVER (ROWS UNBOUNDED PRECEDING) AS bytes FROM "
                    "(SELECT number, size FROM levels JOIN userLevelSessions ON level = levels.id "
                    "WHERE owner = ?1 AND (?2 IS NULL OR levels.id = ?2) LIMIT ?3)) WHERE bytes - size < ?4)",
                    owner, levelId, BatchSize, MostBytes) > 0;
}

// Moves a batch of other players' visits to a placeholder that replaces the deleted level.
bool MoveVisitBatch(Database& data, const std::string& owner, const std::string& levelId) {
    constexpr int64_t BatchSize = 500;
    // Comes before the visits move, so that they have a level to belong to. Later batches find the
    // placeholder already there and ignore it.
    data.Run("INSERT OR IGNORE INTO levels (id, json, goneAt) SELECT id, json, goneAt "
             "FROM goneForms WHERE owner = ?1 AND (?2 IS NULL OR level = ?2)",
             owner, levelId);
    // Moved visits no longer match the join, because the placeholder is inserted without an owner.
    // This is how repeated batches come to an end. The author's own visits are left alone.
    return data.Run("UPDATE OR IGNORE userLevelData SET level = 'gone.' || level WHERE rowid IN "
                    "(SELECT visit.rowid FROM levels JOIN userLevelData visit ON visit.level = levels.id "
                    "WHERE owner = ?1 AND (?2 IS NULL OR levels.id = ?2) AND visit.user <> ?1 LIMIT ?3)",
                    owner, levelId, BatchSize) > 0;
}

// With a level, deletes only the owner's `NewLevels` notifications about it. Without one, deletes
// every notification addressed to the owner.
bool DeleteNotificationBatch(Database& data, const std::string& owner, const std::string& levelId) {
    constexpr int64_t BatchSize = 1000;
    return data.Run("DELETE FROM notifications WHERE number IN (SELECT number FROM notifications "
                    "WHERE targetUser = ?1 AND (?2 IS NULL OR (type = ?3 AND subject = ?2)) LIMIT ?4)",
                    owner, levelId, static_cast<int64_t>(NotificationType::NewLevels), BatchSize) > 0;
}

} // namespace

// Reads just the hash from the JSON, without building a `Level`. An unpublished level gives no
// row, so the result is empty instead of a number made from null.
std::optional<int32_t> PublishedHash(const Call& call, const std::string& levelId) {
    Rows rows = call.data.Select(
        "SELECT published ->> 'definitionHash' FROM levels WHERE id = ? AND published IS NOT NULL", levelId);
    return rows.Next() ? std::optional(static_cast<int32_t>(rows.Integer(0))) : std::nullopt;
}

// Fetches only the content, because `PublishedRecord` has already removed the round.
Level Published(const Call& call, const std::string& levelId) {
    Level level = PublishedRecord(call, levelId);
    LevelTexts::Fetch(call.data, level);
    return level;
}

// Fetches the recorded round as well as the content, since the author's win is still in the
// record.
Level Draft(const Call& call, const std::string& levelId) {
    Level level = DraftRecord(call, levelId);
    LevelTexts::Fetch(call.data, level);
    return level;
}

// Clears the content's hash, which would otherwise stand where clients expect the content itself.
Level ListedPublished(const Call& call, const std::string& levelId) {
    Level level = PublishedRecord(call, levelId);
    level.jsonDefinition.clear();
    return level;
}

// Keeps the hash of the content that was won, but drops the touched grounds and the round.
Level ListedDraft(const Call& call, const std::string& levelId) {
    Level level = DraftRecord(call, levelId);
    level.jsonDefinition.clear();
    if (level.validation)
        level.validation = {.groundIds = {}, .definitionHash = level.validation->definitionHash, .replay = {}};
    return level;
}

// A withdrawn level has no published copy, so its draft is used. Returns the record as stored: the
// author isn't refreshed, and no texts are fetched.
Level ListedPlayed(const Call& call, const std::string& levelId) {
    Rows rows = call.data.Select("SELECT ifnull(published, json) FROM levels WHERE id IN (?1, 'gone.' || ?1)", levelId);
    if (!rows.Next())
        throw Refusal{404, "Errors/LEVEL_REMOVED"};
    return FromStored<Level>(rows.Text(0));
}

// Each step runs only if the ones before it found nothing, so a call deletes or moves one kind of
// row. Callers repeat it until it returns false. Call it while the level's row still exists,
// because rounds and visits are found through that row.
bool DeleteDependentBatch(Database& data, const std::string& owner, const std::string& levelId) {
    return DeleteRoundBatch(data, owner, levelId) || MoveVisitBatch(data, owner, levelId) ||
           DeleteNotificationBatch(data, owner, levelId);
}

void ForgetGone(Database& data) {
    constexpr int64_t SecondsKept = 7 * 24 * 60 * 60; // a week, because rounds that were played offline arrive late
    // Computed once, so all batches use the same limit even if the loop takes long. Levels that
    // aren't placeholders have no `goneAt`, and null is never less than the limit.
    const int64_t latest = std::time(nullptr) - SecondsKept;
    while (data.Run("DELETE FROM userLevelData WHERE rowid IN (SELECT visit.rowid FROM levels "
                    "JOIN userLevelData visit ON visit.level = levels.id WHERE goneAt < ? LIMIT 1000)",
                    latest) > 0)
        data.Yield(); // lets other requests run between batches
    // Comes last, because the loop above finds the visits by joining them with these rows.
    data.Run("DELETE FROM levels WHERE goneAt < ?", latest);
}

// The order matters: `Store` adds the new texts, the update makes the record refer to them, and
// only then are old texts dropped. Dropping earlier would delete the new texts, which no record
// would mention yet.
void SaveDraft(const Call& call, Level level) {
    level.publishedHash.reset(); // not stored, because it is computed from the published level
    call.data.Run("UPDATE levels SET json = ? WHERE id = ?", LevelTexts::Store(call.data, level), level.id);
    LevelTexts::DropUnused(call.data, level.id);
}

// Copies the record with its hashes, so both versions share the same stored texts. Texts that only
// the previous published version used are dropped.
void PublishDraft(const Call& call, const std::string& levelId) {
    call.data.Run("UPDATE levels SET published = json WHERE id = ?", levelId);
    LevelTexts::DropUnused(call.data, levelId);
}

// The draft stays, along with the texts that it refers to.
void Withdraw(const Call& call, const std::string& levelId) {
    call.data.Run("UPDATE levels SET published = NULL WHERE id = ?", levelId);
    LevelTexts::DropUnused(call.data, levelId);
}

// Reads the row directly, because `PublishedRecord` removes the round that is needed here.
std::optional<UserLevelReplay> Hint(const Call& call, const std::string& levelId) {
    Rows rows = call.data.Select("SELECT published FROM levels WHERE id = ? AND published ->> 'hasHint'", levelId);
    if (!rows.Next())
        return {};
    auto level = FromStored<Level>(rows.Text(0));
    LevelTexts::Fetch(call.data, level);
    std::optional<UserLevelReplay> round = level.validation ? level.validation->replay : std::nullopt;
    if (round)
        // Adds the ids of the grounds that the round touches, which the level stores beside the round.
        round->groundIds = level.validation->groundIds;
    return round;
}

// A first visit stores an empty record with a new id and the current time, so later calls return
// the same id.
UserLevelData OfPlayer(Database& data, const std::string& userId, const std::string& levelId) {
    Rows rows = data.Select("SELECT json FROM userLevelData WHERE user = ? AND level = ?", userId, levelId);
    if (rows.Next())
        return FromStored<UserLevelData>(rows.Text(0));

    UserLevelData first;
    first.id = Secrets::NewId();
    data.Run("INSERT INTO userLevelData (id, user, level, json, openedAt) VALUES (?, ?, ?, ?, ?)", first.id, userId,
             levelId, ToJson(first), static_cast<int64_t>(std::time(nullptr)));
    return first;
}

// Visits to deleted levels appear under "gone." and the level's id, until `ForgetGone` removes
// them.
OrderedMap<UserLevelData> AllOfPlayer(Database& data, const std::string& userId) {
    OrderedMap<UserLevelData> all;
    Rows rows = data.Select("SELECT level, json FROM userLevelData WHERE user = ?", userId);
    while (rows.Next())
        all.Append(rows.Text(0)) = FromStored<UserLevelData>(rows.Text(1));
    return all;
}

int32_t CountGold(const UserLevelData& levelData) {
    return CountFound(levelData.goldFoundMask);
}

// Starts with the sum stored for the user, or 0 if there is no such user, and adds the count of
// each visit. A stored sum of 10 and masks 7 and 1 give 10 + 3 + 1 = 14.
int32_t CountGold(Database& data, const std::string& userId) {
    Rows before = data.Select("SELECT goldInDeletedLevels FROM users WHERE id = ?", userId);
    int32_t gold = before.Next() ? static_cast<int32_t>(before.Integer(0)) : 0;
    Rows rows = data.Select("SELECT json ->> 'goldFoundMask' FROM userLevelData WHERE user = ?", userId);
    while (rows.Next())
        gold += CountFound(static_cast<int32_t>(rows.Integer(0)));
    return gold;
}

// Loads the level first. If it isn't published, the refusal comes before `OfPlayer` could create a
// record for it.
PlayLevelResponse Play(const Call& call, const std::string& levelId) {
    PlayLevelResponse response;
    response.level = Published(call, levelId);
    if (!call.userId.empty())
        response.userLevelData = OfPlayer(call.data, call.userId, levelId);
    return response;
}

} // namespace warren::LevelRecords
