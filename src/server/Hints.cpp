#include "server/Hints.h"

#include "backend/records/UserLevelSession.h"
#include "server/LevelRecords.h"
#include "server/Players.h"
#include "server/Secrets.h"
#include "server/StoredRecord.h"

#include <algorithm>
#include <utility>

namespace warren::Hints {

namespace {

constexpr int32_t MostGold = 3;
constexpr int64_t MostUntested = 20; // rounds that can wait for a test, for each level

// Shortens long pauses, because a player who follows the hint would wait as long. The hint tester must check that the
// round still wins.
Replay WithoutIdleTime(const Replay& played) {
    // Pistons and spikes repeat their movement after this number of ticks. So a pause is only shortened by multiples of
    // this number.
    constexpr int64_t EngineCycle = 96;
    Replay quick;
    quick.randomSeed = played.randomSeed;
    quick.endResult = played.endResult;
    int64_t leftOut = 0;
    int64_t before = 0;
    for (const Replay::Input& input : played.inputs) {
        const int64_t wait = input.tick - std::exchange(before, input.tick);
        if (wait > 2 * EngineCycle)
            leftOut += (wait / EngineCycle - 1) * EngineCycle;
        quick.RecordInput(input.direction, static_cast<int32_t>(input.tick - leftOut), 0);
    }
    quick.lastGameplayTick = static_cast<int32_t>(played.LastGameplayTick() - leftOut);
    return quick;
}

int64_t IdleTime(const Replay& round) {
    return int64_t(round.LastInputTick()) - WithoutIdleTime(round).LastInputTick();
}

bool IsBetter(const UserLevelReplay& round, const UserLevelReplay& hint) {
    const int32_t gold = std::min(round.goldFoundCount, MostGold);
    if (gold != hint.goldFoundCount)
        return gold > hint.goldFoundCount;
    const Replay& way = *round.GetReplay();
    const Replay& known = *hint.GetReplay();
    if (way.inputs.size() != known.inputs.size())
        return way.inputs.size() < known.inputs.size();
    return IdleTime(way) < IdleTime(known);
}

// Refunds the hint that the caller has used in this level.
void RefundHint(const Call& call, const std::string& levelId) {
    if (call.data.Run("UPDATE userLevelData SET json = json_remove(json, '$.hintUsedAt') "
                      "WHERE user = ? AND level = ? AND json ->> 'hintUsedAt' <> ''",
                      call.userId, levelId) == 0)
        return;
    Player player = Players::LoadCaller(call);
    Players::Give(player, ItemClass::Hint, 1);
    Players::Save(call, player);
}

// The next round to test: the oldest one of the player who has the fewest in the queue. So no player can keep the
// tester busy for hours.
std::string NextInQueue(const Call& call, std::string_view levelId) {
    Rows rows = call.data.Select("SELECT hint.id FROM untestedHints hint JOIN levels ON levels.id = level "
                                 "WHERE definitionHash = published ->> 'definitionHash' AND (?1 IS NULL OR level = ?1) "
                                 "ORDER BY count(*) OVER (PARTITION BY hint.user), number LIMIT 1",
                                 levelId);
    return rows.Next() ? rows.Text(0) : std::string();
}

} // namespace

std::optional<UserLevelReplay> Find(const Call& call, const std::string& levelId) {
    std::optional<UserLevelReplay> authors = LevelRecords::Hint(call, levelId);
    if (!authors)
        return authors;
    Rows rows = call.data.Select("SELECT hint.json FROM playersHints hint JOIN levels level ON level.id = hint.level "
                                 "WHERE level.id = ? AND hint.definitionHash = published ->> 'definitionHash' "
                                 "AND NOT EXISTS (SELECT 1 FROM failedHints WHERE hint = hint.id AND user = ?)",
                                 levelId, call.userId);
    return rows.Next() ? FromStored<UserLevelReplay>(rows.Text(0)) : authors;
}

void Consider(const Call& call, const Level& level, const UserLevelSession& session) {
    const auto isWin = [](const UserLevelReplay& round) { return round.endResult == EndResult::Win; };
    if (std::ranges::none_of(session.replays, isWin) || session.levelDefinitionHash != level.definitionHash)
        return;
    std::optional<UserLevelReplay> best = Find(call, level.id);
    if (!best || best->IsEmpty())
        return;
    const int64_t hash = level.definitionHash;
    if (Rows own =
            call.data.Select("SELECT json FROM untestedHints WHERE level = ? AND user = ? AND definitionHash = ?",
                             level.id, call.userId, hash);
        own.Next())
        best = FromStored<UserLevelReplay>(own.Text(0));
    bool isNew = false;
    for (const UserLevelReplay& played : session.replays) {
        if (!isWin(played) || played.IsEmpty())
            continue;
        const Replay& way = *played.GetReplay();
        const UserLevelReplay round =
            IdleTime(way) == 0 ? played : UserLevelReplay(WithoutIdleTime(way), EndResult::Win, played.goldFoundCount);
        if (!IsBetter(round, *best))
            continue;
        best = round;
        isNew = true;
    }
    if (!isNew)
        return;
    best->id = Secrets::NewId();
    call.data.Run("INSERT OR REPLACE INTO untestedHints (id, level, user, definitionHash, json) VALUES (?, ?, ?, ?, ?)",
                  best->id, level.id, call.userId, hash, ToJson(*best));
    call.data.Run("DELETE FROM untestedHints WHERE level = ?1 AND number <= "
                  "(SELECT number FROM untestedHints WHERE level = ?1 ORDER BY number DESC LIMIT 1 OFFSET ?2)",
                  level.id, MostUntested);
}

void ConsiderAuthors(const Call& call, const Level& level) {
    const std::optional<UserLevelReplay> round = level.validation ? level.validation->replay : std::nullopt;
    if (round && !round->IsEmpty() && IdleTime(*round->GetReplay()) > 0)
        Consider(call, level, UserLevelSession(level.definitionHash, {*round}));
}

void ConsiderAnyWin(const Call& call, const std::string& levelId) {
    struct Win {
        std::string user;
        int64_t hash;
        UserLevelReplay round;
    };
    std::vector<Win> wins;
    {
        Rows rows = call.data.Select("SELECT session.user, contentHash, round.value FROM "
                                     "(SELECT max(number) AS latest FROM levels JOIN userLevelSessions "
                                     "ON level = levels.id AND contentHash = published ->> 'definitionHash' "
                                     "WHERE levels.id = ? AND wonHash IS NOT contentHash AND outcome = 2 "
                                     "GROUP BY user ORDER BY latest DESC LIMIT ?) "
                                     "JOIN userLevelSessions session ON number = latest, "
                                     "json_each(session.json, '$.replays') round "
                                     "WHERE round.value ->> 'endResult' = ? GROUP BY latest ORDER BY latest DESC",
                                     levelId, MostUntested, static_cast<int64_t>(EndResult::Win));
        while (rows.Next())
            wins.push_back({rows.Text(0), rows.Integer(1), FromStored<UserLevelReplay>(rows.Text(2))});
    }
    for (Win& win : wins) {
        win.round.id = Secrets::NewId();
        call.data.Run("INSERT OR IGNORE INTO untestedHints (id, level, user, definitionHash, json) "
                      "VALUES (?, ?, ?, ?, ?)",
                      win.round.id, levelId, win.user, win.hash, ToJson(win.round));
    }
}

std::optional<Untested> NextUntested(const Call& call, std::string_view levelId, std::string_view roundId) {
    const std::string next = roundId.empty() ? NextInQueue(call, levelId) : std::string(roundId);
    Rows rows = call.data.Select("SELECT level, hint.json FROM "
                                 "(SELECT id, level, definitionHash, json FROM untestedHints UNION ALL "
                                 "SELECT id, level, definitionHash, json FROM playersHints) hint "
                                 "JOIN levels ON levels.id = level WHERE hint.id = ?2 "
                                 "AND definitionHash = published ->> 'definitionHash' AND (?1 IS NULL OR level = ?1)",
                                 levelId, next);
    if (!rows.Next())
        return {};
    return Untested{rows.Text(0), FromStored<UserLevelReplay>(rows.Text(1))};
}

std::optional<UserLevelReplay> Accept(const Call& call, const std::string& roundId,
                                      std::vector<std::string> groundIds) {
    std::optional<Untested> tested = NextUntested(call, {}, roundId);
    if (!tested)
        return {};
    const std::optional<UserLevelReplay> hint = Find(call, tested->level);
    if (hint && IsBetter(tested->round, *hint)) {
        tested->round.groundIds = std::move(groundIds);
        call.data.Run("INSERT OR REPLACE INTO playersHints (level, id, definitionHash, json) "
                      "SELECT level, id, definitionHash, ?2 FROM untestedHints WHERE id = ?1",
                      roundId, ToJson(tested->round));
    }
    call.data.Run("UPDATE levels SET wonHash = published ->> 'definitionHash' WHERE id = ?", tested->level);
    call.data.Run("DELETE FROM untestedHints WHERE id = ?", roundId);
    return tested->round;
}

std::string Reject(const Call& call, const std::string& roundId) {
    std::string level;
    if (Rows rows = call.data.Select("SELECT level FROM untestedHints WHERE id = ?1 "
                                     "UNION SELECT level FROM playersHints WHERE id = ?1",
                                     roundId);
        rows.Next())
        level = rows.Text(0);
    call.data.Run("DELETE FROM untestedHints WHERE id = ?", roundId);
    call.data.Run("DELETE FROM playersHints WHERE id = ?", roundId);
    return level;
}

std::optional<UserLevelReplay> Replace(const Call& call, const std::string& roundId) {
    Rows rows = call.data.Select("SELECT level FROM playersHints WHERE id = ?", roundId);
    if (!rows.Next()) {
        RefundHint(call, roundId); // the hint was the author's round, whose id is the level's id
        return {};
    }
    call.data.Run("INSERT INTO failedHints (hint, user) VALUES (?, ?) ON CONFLICT DO NOTHING", roundId, call.userId);
    const std::string level = rows.Text(0);
    std::optional<UserLevelReplay> next = Find(call, level);
    if (!next)
        RefundHint(call, level);
    return next;
}

} // namespace warren::Hints
