#include "backend/records/PlayLevel.h"
#include "backend/records/Progress.h"
#include "server/CampaignProgress.h"
#include "server/Encounters.h"
#include "server/LevelDrops.h"
#include "server/LevelRecords.h"
#include "server/Players.h"
#include "server/Plays.h"
#include "server/Router.h"
#include "server/Secrets.h"
#include "server/StoredRecord.h"
#include "server/calls/Calls.h"

#include <algorithm>
#include <array>
#include <limits>
#include <optional>
#include <string>
#include <utility>

namespace warren {

namespace {

constexpr std::string_view Recommended = "recommended";
constexpr std::array<std::string_view, 8> Filters = {"best",   "newest", "hardest", "random",
                                                     "puzzle", "action", "builder", "notifications"};

// These constants limit the number of levels that a request looks at: there may be a hundred thousand, and the database
// stays locked during the search.
constexpr int64_t MostDrawn = 300;
constexpr int64_t MaxExamined = 2000;

// Whether the level fits into a response that clients accept. Without this check, a level that is too large would be
// chosen again and again.
bool CanBeSent(const Call& call, const std::string& levelId) {
    constexpr int64_t MostBytes = 16 << 20;
    Rows rows = call.data.Select("SELECT length(CAST(published AS BLOB)) + ifnull(length(CAST(text.json AS BLOB)), 0) "
                                 "FROM levels LEFT JOIN levelTexts text ON text.level = levels.id "
                                 "AND text.name = published ->> 'jsonDefinition' WHERE levels.id = ?",
                                 levelId);
    return rows.Next() && rows.Integer(0) <= MostBytes;
}

// The levels of this kind, best first. Rows are only read when the caller asks for them.
Rows LevelsOf(const Call& call, std::string_view kind, const std::string& lastLevel) {
    if (kind == "newest")
        return call.data.Select("SELECT level, owner FROM visitedLevels WHERE publishedAt IS NOT NULL "
                                "ORDER BY publishedAt DESC");
    if (kind == "hardest")
        return call.data.Select("SELECT level, owner FROM visitedLevels WHERE publishedAt IS NOT NULL "
                                "ORDER BY lossRate DESC, meanTime DESC");
    if (kind == "random") // picks neighbouring ids, which is random enough because the ids are random
        return call.data.Select(
            R"(SELECT level, owner FROM (
                   SELECT * FROM (SELECT level, owner FROM visitedLevels WHERE publishedAt IS NOT NULL AND level >= ?1
                                  ORDER BY level LIMIT ?2)
                   UNION ALL
                   SELECT * FROM (SELECT level, owner FROM visitedLevels WHERE publishedAt IS NOT NULL AND level < ?1
                                  ORDER BY level LIMIT ?2)
                   LIMIT ?2)
               ORDER BY random())",
            Secrets::NewId(), MostDrawn);
    if (kind == "puzzle" || kind == "action")
        return call.data.Select("SELECT level, owner FROM (SELECT * FROM visitedLevels WHERE publishedAt IS NOT NULL "
                                "ORDER BY rating DESC LIMIT ?) WHERE tags LIKE '%\"' || ? || '\"%' "
                                "ORDER BY rating DESC",
                                MaxExamined, kind);
    if (kind == "builder")
        return call.data.Select("SELECT level, owner FROM visitedLevels WHERE publishedAt IS NOT NULL "
                                "AND owner = (SELECT owner FROM levels WHERE id = ?) ORDER BY rating DESC",
                                lastLevel);
    if (kind == "notifications")
        return call.data.Select("SELECT level, owner FROM visitedLevels WHERE publishedAt IS NOT NULL "
                                "AND level IN (SELECT subject FROM notifications WHERE user = ? AND type = 3) "
                                "ORDER BY rating DESC",
                                call.userId);
    return call.data.Select("SELECT level, owner FROM visitedLevels WHERE publishedAt IS NOT NULL "
                            "ORDER BY rating DESC");
}

// Finds a level of another player that the caller has never opened. If there is none, returns the one that was opened
// longest ago among those that are neither won nor skipped. Empty if there is none either.
std::string FindUnfinished(const Call& call, Rows levels) {
    std::string known;
    int64_t visitOfKnown = std::numeric_limits<int64_t>::max();
    for (int64_t left = MaxExamined; left > 0 && levels.Next(); --left) {
        const std::string level = levels.Text(0);
        if (levels.Text(1) == call.userId)
            continue;
        Rows mine = call.data.Select("SELECT visit, coalesce(json ->> 'wonAt', json ->> 'skippedAt') IS NOT NULL "
                                     "FROM userLevelData WHERE user = ? AND level = ?",
                                     call.userId, level);
        const bool isNew = !mine.Next();
        const bool isBetter = isNew || (mine.Integer(1) == 0 && mine.Integer(0) < visitOfKnown);
        if (!isBetter || !CanBeSent(call, level))
            continue;
        if (isNew)
            return level;
        known = level;
        visitOfKnown = mine.Integer(0);
    }
    return known;
}

// Finds a level that the caller has already won or skipped. Prefers skipped levels, then those with gold left, then
// those opened longest ago. Returns `lastLevel` only if there is no other.
std::string FindFinished(const Call& call, const std::string& lastLevel) {
    Rows rows = call.data.Select("SELECT level FROM userLevelData mine JOIN visitedLevels USING (level) "
                                 "WHERE user = ?1 AND owner != ?1 AND publishedAt IS NOT NULL "
                                 "ORDER BY level IS ?2, json ->> 'wonAt' IS NOT NULL, "
                                 "json ->> 'goldFoundMask' IS 7, visit, "
                                 "coalesce(json ->> 'wonAt', json ->> 'skippedAt')",
                                 call.userId, lastLevel);
    while (rows.Next()) {
        if (CanBeSent(call, rows.Text(0)))
            return rows.Text(0);
    }
    return {};
}

struct Choice {
    std::string level; // empty if there is none
    std::string_view kind;
};

// Chooses a level of this kind. Prefers any unfinished level, even of another kind, to one that the player has
// finished.
Choice ChooseLevel(const Call& call, const Player& player, std::string_view kind) {
    const std::string& last = player.memory.lastCommunityLevel;
    for (const std::string_view each : {kind, Recommended}) {
        if (std::string level = FindUnfinished(call, LevelsOf(call, each, last)); !level.empty())
            return {std::move(level), each};
    }
    return {FindFinished(call, last), Recommended};
}

// Marks the level as the last one visited, so that the player is offered other levels before it.
void NoteVisit(const Call& call, const std::string& levelId) {
    call.data.Run("UPDATE userLevelData SET visit = 1 + (SELECT max(visit) FROM userLevelData WHERE user = ?1) "
                  "WHERE user = ?1 AND level = ?2",
                  call.userId, levelId);
}

// Opens the level for the player, and remembers which one. If the game is closed before the player wins, the next start
// reopens this level, which doesn't cost another play. Levels that were won before aren't reopened.
PlayLevelResponse Play(const Call& call, Player& player, const std::string& levelId) {
    std::optional<Encounter> encounter = Encounters::Meet(call, player, levelId);
    PlayLevelResponse response = LevelRecords::Play(call, levelId);
    response.encounter = encounter ? std::move(encounter) : Encounters::MeetAgain(call, player, response);
    if (player.memory.lastCommunityLevel != levelId)
        Plays::Take(player, *response.userLevelData);
    NoteVisit(call, levelId);
    player.memory.lastCommunityLevel = levelId;
    if (response.userLevelData->wonAt.empty())
        Players::RememberActivity(player, "play/" + response.level.sharingToken);
    else
        CampaignProgress::ContinueInKingdomNextTime(call, player);
    const bool mayHoldPresent = Plays::HasPresents(player);
    Players::Save(call, player);
    LevelDrops::Lay(call, response, mayHoldPresent); // releases the database lock, so the player was saved before
    LevelDrops::RemoveUnavailableReward(call, response);
    return response;
}

CommunityPlayLevelResponse PlayCommunityLevel(Call& call) {
    Player player = Players::LoadCaller(call);
    std::string filter(call.Query("filter"));
    if (filter.empty())
        filter = player.appData.lastCommunityPlayFilter;
    if (std::ranges::find(Filters, filter) == Filters.end())
        filter = Recommended;
    player.appData.lastCommunityPlayFilter = filter;
    const Choice choice = ChooseLevel(call, player, filter);
    if (choice.level.empty())
        throw Refusal{400, "Errors/NO_COMMUNITY_LEVELS"};
    return {Play(call, player, choice.level), std::string(choice.kind)};
}

struct SharedLevel {
    std::string id;
    std::string owner;
};

SharedLevel FindShared(const Call& call) {
    Rows rows = call.data.Select("SELECT id, owner FROM levels WHERE sharingToken = upper(?)", call.arguments[0]);
    if (!rows.Next())
        throw Refusal{404, "Errors/LEVEL_REMOVED"};
    return {rows.Text(0), rows.Text(1)};
}

// Authors get the latest draft of their own levels, without using up a play.
PlayLevelResponse PlaySharedLevel(Call& call) {
    const SharedLevel shared = FindShared(call);
    if (shared.owner == call.userId) {
        PlayLevelResponse response;
        response.level = LevelRecords::Draft(call, shared.id);
        response.level.validation.reset();
        response.userLevelData = LevelRecords::OfPlayer(call.data, call.userId, shared.id);
        return response;
    }
    Player player = Players::LoadCaller(call);
    return Play(call, player, shared.id);
}

GetRecentlyPlayedResponse GetRecentlyPlayed(Call& call) {
    constexpr int64_t Most = 30;
    GetRecentlyPlayedResponse response;
    Rows rows = call.data.Select("SELECT mine.level, mine.json, level.owner FROM userLevelData mine "
                                 "JOIN levels level ON level.id = mine.level "
                                 "WHERE mine.user = ?1 AND level.owner != ?1 AND level.published IS NOT NULL "
                                 "ORDER BY (SELECT max(number) FROM userLevelSessions session "
                                 "INDEXED BY userLevelSessionsOfUserInLevel "
                                 "WHERE session.user = ?1 AND session.level = mine.level) DESC, "
                                 "mine.rowid DESC LIMIT ?2",
                                 call.userId, Most);
    while (rows.Next()) {
        response.levels.push_back(LevelRecords::ListedPublished(call, rows.Text(0)));
        response.userById[rows.Text(2)] = Players::PublicView(call, Players::Load(call, rows.Text(2)));
        response.goldFoundCountByLevelId[rows.Text(0)] =
            LevelRecords::CountGold(FromStored<UserLevelData>(rows.Text(1)));
    }
    return response;
}

GetBuilderLevelPackProgressResponse GetBuilderProgress(Call& call) {
    GetBuilderLevelPackProgressResponse response;
    Rows rows = call.data.Select("SELECT mine.level, mine.json FROM userLevelData mine "
                                 "JOIN levels level ON level.id = mine.level WHERE mine.user = ? AND level.owner = ?",
                                 call.userId, call.arguments[0]);
    while (rows.Next())
        response.goldFoundByLevelId[rows.Text(0)] = LevelRecords::CountGold(FromStored<UserLevelData>(rows.Text(1)));
    return response;
}

} // namespace

void AddCommunityCalls(Router& router) {
    router.Add("GET /levels/communityPlay", Access::Player, PlayCommunityLevel, Keep::ForRetries);
    router.Add("GET /levels/shared/{token}", Access::Player, PlaySharedLevel, Keep::ForRetries);
    router.Add("GET /levels/recentlyPlayed", Access::Player, GetRecentlyPlayed);
    router.Add("GET /levelPacks/builder/{user}/progress", Access::Player, GetBuilderProgress);
}

} // namespace warren
