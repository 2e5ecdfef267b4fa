#include "backend/records/Notification.h"
#include "backend/records/PlayLevel.h"
#include "backend/records/UserLevelSession.h"
#include "server/Hints.h"
#include "server/LevelRecords.h"
#include "server/Notifications.h"
#include "server/Players.h"
#include "server/Router.h"
#include "server/Secrets.h"
#include "server/StoredRecord.h"
#include "server/calls/Calls.h"

#include <optional>
#include <string>
#include <utility>
#include <vector>

namespace warren {

namespace {

// Returns a session to watch. Empty if the session's player doesn't allow spectators, the caller has hidden the
// session, or the level has changed.
std::optional<LevelSessionResponse> FindWatchable(const Call& call, int64_t number) {
    Rows rows = call.data.Select(
        R"(SELECT session.json, session.user, level.id FROM userLevelSessions session
           JOIN users player ON player.id = session.user JOIN levels level ON level.id = session.level
           WHERE session.number = ?2 AND player.appData ->> 'spectateEnabled'
             AND session.contentHash = level.published ->> 'definitionHash'
             AND NOT EXISTS (SELECT 1 FROM hiddenSessions WHERE session = session.id AND user = ?1))",
        call.userId, number);
    if (!rows.Next())
        return {};
    LevelSessionResponse response{FromStored<UserLevelSession>(rows.Text(0)),
                                  LevelRecords::Published(call, rows.Text(2))};
    response.session.user = Players::PublicView(call, Players::Load(call, rows.Text(1)));
    return response;
}

// Draws players who have stored sessions: up to 300 neighbouring ids from a random start, shuffled.
std::vector<std::string> DrawPlayers(const Call& call) {
    constexpr int64_t Most = 300;
    Rows rows = call.data.Select(
        R"(WITH RECURSIVE player(id) AS (
               SELECT ifnull((SELECT min(user) FROM userLevelSessions WHERE user >= ?1),
                             (SELECT min(user) FROM userLevelSessions))
               UNION
               SELECT ifnull((SELECT min(user) FROM userLevelSessions WHERE user > player.id),
                             (SELECT min(user) FROM userLevelSessions)) FROM player
               LIMIT ?3)
           SELECT id FROM player WHERE id <> ?2 ORDER BY random())",
        Secrets::NewId(), call.userId, Most);
    std::vector<std::string> players;
    while (rows.Next())
        players.push_back(rows.Text(0));
    return players;
}

LevelSessionResponse Spectate(Call& call) {
    constexpr int64_t MostOfOne = 3;
    constexpr int64_t Latest = 50; // only consider the latest sessions, because a player can have thousands
    for (const std::string& player : DrawPlayers(call)) {
        Rows rounds = call.data.Select("SELECT number FROM (SELECT number FROM userLevelSessions WHERE user = ? "
                                       "ORDER BY number DESC LIMIT ?) ORDER BY random() LIMIT ?",
                                       player, Latest, MostOfOne);
        while (rounds.Next()) {
            if (std::optional<LevelSessionResponse> found = FindWatchable(call, rounds.Integer(0)))
                return std::move(*found);
        }
    }
    throw Refusal{400, "Errors/NOTHING_TO_WATCH"};
}

// Clients call this automatically if they can't play back a session. An outdated client may be the cause, so sessions
// of other players are only hidden from the caller.
bool DeleteSession(Call& call) {
    const std::string& id = call.arguments[0];
    if (!call.data.Run("DELETE FROM userLevelSessions WHERE id = ? AND user = ?", id, call.userId))
        call.data.Run("INSERT INTO hiddenSessions SELECT id, ?2 FROM userLevelSessions WHERE id = ?1 "
                      "ON CONFLICT DO NOTHING",
                      id, call.userId);
    return true;
}

std::string_view LevelIn(std::string_view name) {
    return name.substr(0, name.find('.'));
}

// Returns the id under which the hint tester gets an author's round. The id depends on the level's content and on the
// round, so that a late result isn't applied to a changed level.
std::string NameForTester(const Call& call, const std::string& levelId, const UserLevelReplay& round) {
    Rows content = call.data.Select("SELECT published ->> 'definitionHash' FROM levels WHERE id = ?", levelId);
    content.Next();
    return levelId + "." + Secrets::Hash(content.Text(0) + " " + round.jsonReplay);
}

// Returns the id of the level whose author's round was tested. Empty if the level's content or the round was changed
// during the test.
std::string LevelOfAuthorsRound(const Call& call) {
    const std::string& name = call.arguments[0];
    const std::string level(LevelIn(name));
    const std::optional<UserLevelReplay> round = LevelRecords::Hint(call, level);
    return round && NameForTester(call, level, *round) == name ? level : std::string();
}

// Returns a level whose author's round hasn't been tested. Prefers authors with few such levels, so that nobody can
// keep the tester busy for hours.
std::string NextWithUntestedRound(const Call& call, std::string_view levelId) {
    Rows rows = call.data.Select(
        "SELECT id FROM levels WHERE published ->> 'hasHint' AND (?1 IS NULL OR id = ?1) AND NOT EXISTS "
        "(SELECT 1 FROM testedHints WHERE level = id AND "
        "definitionHash = published ->> 'definitionHash') "
        "ORDER BY owner IS NOT NULL, count(*) OVER (PARTITION BY owner) LIMIT 1",
        levelId);
    return rows.Next() ? rows.Text(0) : std::string();
}

// Returns an untested round for the hint tester. Players' rounds come before authors' rounds, unless the query "type"
// asks for one of the two.
PlayLevelResponse GetUntestedHint(Call& call) {
    const std::string_view type = call.Query("type");
    if (!type.empty() && type != "player" && type != "author")
        throw Refusal{400, "Errors/BAD_REQUEST"};
    const std::string_view wanted = call.Query("level");
    const std::string_view round = call.Query("userLevelReplay");
    PlayLevelResponse response;
    if (const auto players = type == "author" ? std::nullopt : Hints::NextUntested(call, wanted, round)) {
        response = LevelRecords::Play(call, players->level);
        response.userLevelReplay = players->round;
        return response;
    }
    if (type == "player")
        return response;
    const std::string level = round.empty() ? NextWithUntestedRound(call, wanted) : std::string(LevelIn(round));
    if (std::optional<UserLevelReplay> authors = LevelRecords::Hint(call, level)) {
        authors->id = NameForTester(call, level, *authors);
        response = LevelRecords::Play(call, level);
        response.userLevelReplay = std::move(authors);
    }
    return response;
}

void NoteTest(const Call& call, const std::string& levelId) {
    call.data.Run("INSERT OR REPLACE INTO testedHints SELECT id, published ->> 'definitionHash' FROM levels "
                  "WHERE id = ? AND published IS NOT NULL",
                  levelId);
}

// Handles the hint tester's report that a round wins its level. Returns that round.
UserLevelReplay AcceptHint(Call& call, const UserLevelReplay& seen) {
    if (const std::optional<UserLevelReplay> players = Hints::Accept(call, call.arguments[0], seen.groundIds))
        return *players;
    const std::string level = LevelOfAuthorsRound(call);
    NoteTest(call, level);
    return LevelRecords::Hint(call, level).value_or(UserLevelReplay());
}

// Unpublishes a level if no known round wins it, because clients can send false wins. The level's author is notified,
// and must win the level again before publishing it.
void UnpublishUnlessWon(const Call& call, const std::string& levelId) {
    Rows rows = call.data.Select("SELECT owner, published ->> 'definitionHash' FROM levels "
                                 "WHERE id = ? AND owner IS NOT NULL AND ifnull(published ->> 'isKingdom', 0) = 0 "
                                 "AND ifnull(published ->> 'hasHint', 0) = 0 "
                                 "AND wonHash IS NOT published ->> 'definitionHash' "
                                 "AND NOT EXISTS (SELECT 1 FROM untestedHints WHERE level = levels.id "
                                 "AND definitionHash = published ->> 'definitionHash')",
                                 levelId);
    if (!rows.Next())
        return;
    const std::string author = rows.Text(0);
    Level level = LevelRecords::Draft(call, levelId);
    level.publishedAt.clear();
    if (level.definitionHash == rows.Integer(1)) {
        level.validation.reset();
        level.hasHint = false;
    }
    LevelRecords::SaveDraft(call, level);
    LevelRecords::Withdraw(call, levelId);
    call.data.Run("DELETE FROM testedHints WHERE level = ?", levelId); // the author's next round must be tested, too
    Players::UpdatePublishedLevelsCount(call, author);

    Notification notice;
    notice.type = NotificationType::UnpassableLevelsUnpublished;
    notice.clientData.level.emplace().id = levelId;
    notice.clientData.level->name = level.name;
    Notifications::Tell(call, author, std::move(notice));
}

struct HintFailure {
    bool isHintTest = false;
};

// Handles the report that a round doesn't win its level. After a hint test, no player gets that round any more.
// Otherwise only the caller gets another round instead.
std::optional<UserLevelReplay> RejectHint(Call& call, const HintFailure& failure) {
    const std::string& id = call.arguments[0];
    if (!failure.isHintTest)
        return Hints::Replace(call, id);
    if (!Players::IsAdmin(call))
        throw Refusal{400, "Errors/NOT_ALLOWED"};
    if (const std::string level = Hints::Reject(call, id); !level.empty()) {
        UnpublishUnlessWon(call, level);
        return {};
    }
    const std::string level = LevelOfAuthorsRound(call);
    NoteTest(call, level);
    call.data.Run("UPDATE levels SET published = json_set(published, '$.hasHint', json('false')) WHERE id = ?", level);
    Hints::ConsiderAnyWin(call, level);
    UnpublishUnlessWon(call, level);
    return {};
}

} // namespace

template<> Record<HintFailure> Describe() {
    return {{"isHintTest", &HintFailure::isHintTest}};
}

void AddSpectateCalls(Router& router) {
    router.Add("GET /userLevelSessions/spectate", Access::Player, Spectate);
    router.Add("DELETE /userLevelSessions/{session}", Access::Player, DeleteSession);
    router.Add("GET /userLevelReplays/untestedHint", Access::Admin, GetUntestedHint);
    router.Add("POST /userLevelReplays/{replay}/success", Access::Admin, AcceptHint);
    router.Add("POST /userLevelReplays/{replay}/failure", Access::Player, RejectHint);
}

} // namespace warren
