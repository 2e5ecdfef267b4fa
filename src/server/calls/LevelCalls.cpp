#include "backend/records/Kingdom.h"
#include "backend/records/LevelEditing.h"
#include "core/DateTimeExtensions.h"
#include "level/LevelDefinition.h"
#include "server/EditConflicts.h"
#include "server/Hints.h"
#include "server/LevelEdits.h"
#include "server/LevelRecords.h"
#include "server/LevelTexts.h"
#include "server/Notifications.h"
#include "server/Players.h"
#include "server/Products.h"
#include "server/Router.h"
#include "server/Secrets.h"
#include "server/calls/Calls.h"

#include <utility>

namespace warren {

namespace {

// Creates the response to a change of a level. Also updates the author's number of published levels, because an
// administrator may have changed another player's level.
UpdateLevelResponse MakeResponse(const Call& call, Level level) {
    if (Rows author = call.data.Select("SELECT owner FROM levels WHERE id = ? AND owner <> ?", level.id, call.userId);
        author.Next())
        Players::UpdatePublishedLevelsCount(call, author.Text(0));
    level.publishedHash = LevelRecords::PublishedHash(call, level.id);
    return {std::move(level), Players::UpdatePublishedLevelsCount(call, call.userId)};
}

// Returns the draft to the author and administrators, and the published level to all others.
Level GetLevel(Call& call) {
    const std::string& id = call.arguments[0];
    const bool isOwn = call.data.Select("SELECT 1 FROM levels WHERE id = ? AND owner = ?", id, call.userId).Next();
    return isOwn || Players::IsAdmin(call) ? LevelRecords::Draft(call, id) : LevelRecords::Published(call, id);
}

void RememberBuilding(const Call& call, const std::string& levelId) {
    Player player = Players::LoadCaller(call);
    player.memory.lastBuiltLevel = levelId;
    Players::RememberActivity(player, "build");
    Players::Save(call, player);
}

Level Build(const Call& call, const std::string& levelId) {
    Level level = LevelRecords::Draft(call, levelId);
    RememberBuilding(call, levelId);
    return level;
}

Level BuildLevel(Call& call) {
    return Build(call, call.arguments[0]);
}

// Returns the level that the player edited last, or the newest one.
Level ResumeBuild(Call& call) {
    const Player player = Players::LoadCaller(call);
    Rows rows = call.data.Select("SELECT id FROM levels WHERE owner = ?1 OR (id = ?2 AND ?3) "
                                 "ORDER BY id IS ?2 DESC, rowid DESC",
                                 call.userId, player.memory.lastBuiltLevel, player.user.isAdmin ? 1 : 0);
    if (!rows.Next())
        throw Refusal{404, "Errors/LEVEL_REMOVED"};
    return Build(call, rows.Text(0));
}

// Updates the hash of a published level, and all records that refer to it, when a new version of the game calculates
// another hash for the same content.
void Rehash(const Call& call, const Level& level) {
    Rows rows = call.data.Select("SELECT published ->> 'definitionHash' FROM levels WHERE id = ? "
                                 "AND published ->> 'jsonDefinition' = json ->> 'jsonDefinition'",
                                 level.id);
    if (!rows.Next())
        return;
    const int64_t before = rows.Integer(0);
    const int64_t now = level.definitionHash;
    call.data.Run("UPDATE levels SET published = json_replace(published, '$.definitionHash', ?3, "
                  "'$.validation.definitionHash', ?3), wonHash = iif(wonHash = ?2, ?3, wonHash) WHERE id = ?1",
                  level.id, before, now);
    call.data.Run("UPDATE testedHints SET definitionHash = ?3 WHERE level = ?1 AND definitionHash = ?2", level.id,
                  before, now);
    call.data.Run("UPDATE playersHints SET definitionHash = ?3 WHERE level = ?1 AND definitionHash = ?2", level.id,
                  before, now);
    call.data.Run("UPDATE untestedHints SET definitionHash = ?3 WHERE level = ?1 AND definitionHash = ?2", level.id,
                  before, now);
    call.data.Run("UPDATE userLevelSessions SET json = json_replace(json, '$.levelDefinitionHash', ?3) "
                  "WHERE level = ?1 AND contentHash = ?2",
                  level.id, before, now);
}

// Fails if the level was saved on another device since the client loaded it.
void CheckIsKnown(const Call& call, const Level& stored) {
    const int32_t hash = stored.definitionHash;
    EditConflicts::CheckIsKnown(call, hash, "Errors/SAVED_ELSEWHERE", {"definitionHash", std::to_string(hash)});
}

void CheckReplaced(const Call& call, const Level& stored, const Level& sent) {
    if (sent.definitionHash != stored.definitionHash && !stored.jsonDefinition.empty())
        CheckIsKnown(call, stored);
}

struct Edited {
    Level level;
    LevelReading contents;
};

// Applies the changes to the level and reads its content. Reading runs without the database lock, so this starts again
// if the content was changed in the meantime.
Edited Edit(const Call& call, const JsonText& changes) {
    const auto edit = [&] {
        const Level stored = LevelRecords::Draft(call, call.arguments[0]);
        Level level = stored;
        LevelEdits::Apply(level, changes);
        CheckReplaced(call, stored, level);
        return level;
    };
    for (;;) {
        const Level read = edit();
        const LevelReading contents = LevelEdits::Read(call, read);
        Level level = edit();
        if (level.jsonDefinition != read.jsonDefinition || level.gridSize != read.gridSize)
            continue;
        level.objectCountByName = contents.objectCountByName;
        return {std::move(level), contents};
    }
}

UpdateLevelResponse UpdateLevel(Call& call, const ModifyLevelRequest& request) {
    LevelEdits::CheckLength(request.level);
    const auto sent = FromJson<OrderedMap<JsonText>>(request.level.text);
    if (!sent)
        throw Refusal{400, "Errors/BAD_REQUEST"};
    Level level;
    if (sent->Find("jsonDefinition")) {
        level = Edit(call, request.level).level;
        RememberBuilding(call, level.id); // this is now the level that the player edited last
    } else {
        const Level stored = LevelRecords::Draft(call, call.arguments[0]);
        level = stored;
        LevelEdits::Apply(level, request.level);
        // Only administrators may change the hash without new content, to correct it.
        if (level.definitionHash != stored.definitionHash && !Players::IsAdmin(call))
            throw Refusal{400, "Errors/BAD_REQUEST"};
        EditConflicts::Check(call, stored.name, level.name);
    }
    LevelRecords::SaveDraft(call, level);
    if (!level.isKingdom) // also renames the published level; kingdom levels get their new name when published
        call.data.Run("UPDATE levels SET published = json_set(published, '$.name', ?) WHERE id = ?", level.name,
                      level.id);
    if (sent->Find("definitionHash")) {
        call.data.Run("UPDATE levels SET hashVersion = ? WHERE id = ?", LevelDefinition::CurrentVersion, level.id);
        if (!sent->Find("jsonDefinition") && Players::IsAdmin(call)) // an administrator is correcting the hash
            Rehash(call, level);
    }
    return MakeResponse(call, std::move(level));
}

Level GetLevelToMigrate(Call& call) {
    Rows rows = call.data.Select("SELECT id FROM levels WHERE hashVersion < ? AND goneAt IS NULL LIMIT 1",
                                 LevelDefinition::CurrentVersion);
    if (!rows.Next())
        throw Refusal{404, "Errors/LEVEL_REMOVED"};
    return LevelRecords::Draft(call, rows.Text(0));
}

// Notifies the author's followers of a new level, once for each level. Sends only what the notification shows, because
// thousands of players may get it.
void TellFollowers(const Call& call, const Level& level) {
    Notification news;
    news.type = NotificationType::NewLevels;
    news.clientData.level.emplace();
    news.clientData.level->id = level.id;
    news.clientData.level->name = level.name;
    news.clientData.level->sharingToken = level.sharingToken;
    Notifications::TellFollowers(call, std::move(news));
}

UpdateLevelResponse PublishLevel(Call& call, const ModifyLevelRequest& request) {
    auto [level, contents] = Edit(call, request.level);
    const bool isTrusted = level.isKingdom || Players::IsAdmin(call);
    if (const std::optional<Refusal> refusal =
            isTrusted ? LevelEdits::WhyNotReady(level) : LevelEdits::WhyNotReady(level, contents))
        throw Refusal(*refusal);
    const bool isNew = !level.IsPublished();
    if (isNew || level.publishedHash != level.definitionHash) // only new content gets a new date
        level.publishedAt = DateTimeHelper::NowISO8601String();
    LevelRecords::SaveDraft(call, level);
    LevelRecords::PublishDraft(call, level.id);
    Hints::ConsiderAuthors(call, level);
    if (isNew && !level.isKingdom)
        TellFollowers(call, level);
    return MakeResponse(call, std::move(level));
}

UpdateLevelResponse UnpublishLevel(Call& call) {
    Level level = LevelRecords::Draft(call, call.arguments[0]);
    level.publishedAt.clear();
    LevelRecords::SaveDraft(call, level);
    LevelRecords::Withdraw(call, level.id);
    return MakeResponse(call, std::move(level));
}

[[noreturn]] void OfferSlot(const Call& call) {
    OrderedMap<JsonText> info;
    for (const StoreProduct& product : Products::Available(call)) {
        if (product.itemClass == ItemClass::LevelSlot) {
            info["storeProduct"].text = ToJson(product);
            break;
        }
    }
    throw Refusal{400, "Errors/OUT_OF_LEVEL_SLOTS", RequestError::Code::OutOfLevelSlots, std::move(info)};
}

// Returns the number of the player's levels. Throws if there is no free level slot.
int64_t CountLevels(const Call& call) {
    Rows rows = call.data.Select("SELECT count(*) FROM levels WHERE owner = ?", call.userId);
    rows.Next();
    const int64_t count = rows.Integer(0);
    if (count >= Players::LoadCaller(call).memory.levelSlots)
        OfferSlot(call);
    return count;
}

Level CreateLevel(Call& call, const ModifyLevelRequest& request) {
    Level level;
    level.id = Secrets::NewId();
    level.name = LevelEdits::NameOfNew(call, call.userId, CountLevels(call) + 1);
    LevelEdits::Apply(level, request.level);
    level.objectCountByName = LevelEdits::Read(call, level).objectCountByName;
    CountLevels(call); // checks again, because another request may have used the last slot in the meantime
    do
        level.sharingToken = Secrets::NewSharingToken();
    while (call.data.Select("SELECT 1 FROM levels WHERE sharingToken = ?", level.sharingToken).Next());
    call.data.Run("INSERT INTO levels (id, owner, sharingToken, json) VALUES (?, ?, ?, ?)", level.id, call.userId,
                  level.sharingToken, LevelTexts::Store(call.data, level));
    return Build(call, level.id);
}

bool DeleteLevel(Call& call) {
    const auto refuseIfGone = [&call] { (void)LevelRecords::ListedDraft(call, call.arguments[0]); };
    refuseIfGone();
    while (LevelRecords::DeleteDependentBatch(call.data, call.userId, call.arguments[0])) {
        call.Yield();
        refuseIfGone();
    }
    if (!call.data.Run("DELETE FROM levels WHERE id = ? AND owner = ?", call.arguments[0], call.userId))
        throw Refusal{400, "Errors/NOT_ALLOWED"};
    MakeResponse(call, {});
    return true;
}

GetWorkshopPageContentResponse GetWorkshopPageContent(Call& call) {
    GetWorkshopPageContentResponse response;
    Rows rows = call.data.Select("SELECT id FROM levels WHERE owner = ? ORDER BY rowid DESC", call.userId);
    while (rows.Next()) {
        Level level = LevelRecords::ListedDraft(call, rows.Text(0));
        (level.IsPublished() ? response.publishedLevels : response.draftLevels).push_back(std::move(level));
    }
    return response;
}

OrderedMap<BuilderLevelIndex> GetPublishedOfBuilder(Call& call) {
    OrderedMap<BuilderLevelIndex> levels;
    Rows rows = call.data.Select("SELECT id, published ->> 'name', sharingToken, published ->> 'publishedAt' "
                                 "FROM levels WHERE owner = ? AND published IS NOT NULL ORDER BY 4 DESC",
                                 call.arguments[0]);
    while (rows.Next())
        levels.Append(rows.Text(0)) = {{rows.Text(0), rows.Text(1)}, rows.Text(2), rows.Text(3)};
    return levels;
}

std::string ToHoursAndMinutes(int64_t milliseconds) {
    const int64_t minutes = milliseconds / 60'000;
    return minutes < 60 ? std::to_string(minutes) + "m"
                        : std::to_string(minutes / 60) + "h " + std::to_string(minutes % 60) + "m";
}

// Returns statistics about all players of the level except its author.
LevelStats GetStats(Call& call) {
    LevelRecords::ListedDraft(call, call.arguments[0]); // throws if the caller may not see the draft
    Rows rows = call.data.Select("SELECT count(*), count(json ->> 'wonAt'), total(vote > 0), total(vote < 0), "
                                 "total(json ->> 'timePlayed'), "
                                 "total(iif(json ->> 'builderTipCurrencyType' = 3, json ->> 'builderTip', 0)), "
                                 "total(iif(json ->> 'builderTipCurrencyType' = 2, json ->> 'builderTip', 0)) "
                                 "FROM userLevelData WHERE level = ?1 AND json ->> 'plays' > 0 "
                                 "AND user IS NOT (SELECT owner FROM levels WHERE id = ?1)",
                                 call.arguments[0]);
    rows.Next();
    const auto number = [&rows](int column) { return static_cast<int32_t>(rows.Integer(column)); };
    LevelStats stats;
    stats.players = number(0);
    stats.winnerPct = stats.players ? 100 * number(1) / stats.players : 0;
    stats.upVotes = number(2);
    stats.downVotes = number(3);
    stats.timePlayedString = ToHoursAndMinutes(rows.Integer(4));
    stats.builderGoldTips = number(5);
    stats.builderGemTips = number(6);
    return stats;
}

} // namespace

void AddLevelCalls(Router& router) {
    router.Add("GET /levels/{level}", Access::Public, GetLevel, Keep::WhileUnchanged);
    router.Add("GET /levels/build/{level}", Access::Player, BuildLevel);
    router.Add("GET /levels/resumeBuild", Access::Player, ResumeBuild);
    router.Add("PUT /levels/{level}", Access::Player, UpdateLevel);
    router.Add("PUT /levels/{level}/publish", Access::Player, PublishLevel);
    router.Add("PUT /levels/{level}/unpublish", Access::Player, UnpublishLevel);
    router.Add("POST /levels/v2", Access::Player, CreateLevel, Keep::ForRetries);
    router.Add("DELETE /levels/{level}", Access::Player, DeleteLevel, Keep::ForRetries);
    router.Add("GET /levels/workshopPageContent", Access::Player, GetWorkshopPageContent);
    router.Add("GET /levels/builder/{user}/published", Access::Player, GetPublishedOfBuilder);
    router.Add("GET /levels/levelToMigrate", Access::Admin, GetLevelToMigrate);
    router.Add("GET /levels/{level}/stats", Access::Player, GetStats);
}

} // namespace warren
