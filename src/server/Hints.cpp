#include "server/Hints.h"

#include "backend/records/UserLevelSession.h"
#include "server/LevelRecords.h"
#include "server/Secrets.h"
#include "server/StoredRecord.h"

#include <algorithm>

namespace warren::Hints {

namespace {

constexpr int32_t MostGold = 3;

bool IsBetter(const UserLevelReplay& round, const UserLevelReplay& hint) {
    const int32_t gold = std::min(round.goldFoundCount, MostGold);
    if (gold != hint.goldFoundCount)
        return gold > hint.goldFoundCount;
    return round.GetReplay()->inputs.size() < hint.GetReplay()->inputs.size();
}

} // namespace

std::optional<UserLevelReplay> Find(const Call& call, const std::string& levelId) {
    std::optional<UserLevelReplay> authors = LevelRecords::Hint(call, levelId);
    if (!authors)
        return authors;
    Rows rows = call.data.Select("SELECT hint.json FROM playersHints hint JOIN levels level ON level.id = hint.level "
                                 "WHERE level.id = ? AND hint.definitionHash = published ->> 'definitionHash'",
                                 levelId);
    return rows.Next() ? FromStored<UserLevelReplay>(rows.Text(0)) : authors;
}

void Consider(const Call& call, const Level& level, const UserLevelSession& session) {
    std::optional<UserLevelReplay> best = Find(call, level.id);
    if (!best || best->IsEmpty() || session.levelDefinitionHash != level.definitionHash)
        return;
    bool isNew = false;
    for (const UserLevelReplay& round : session.replays) {
        if (round.endResult != EndResult::Win || round.IsEmpty() || !IsBetter(round, *best))
            continue;
        best = round;
        isNew = true;
    }
    if (!isNew)
        return;
    best->id = Secrets::NewId();
    call.data.Run("INSERT OR REPLACE INTO playersHints (level, id, definitionHash, json) VALUES (?, ?, ?, ?)", level.id,
                  best->id, static_cast<int64_t>(level.definitionHash), ToJson(*best));
}

std::optional<UserLevelReplay> Drop(const Call& call, const std::string& replayId) {
    Rows rows = call.data.Select("SELECT level FROM playersHints WHERE id = ?", replayId);
    if (!rows.Next())
        return {};
    const std::string levelId(rows.Text(0));
    call.data.Run("DELETE FROM playersHints WHERE id = ?", replayId);
    return Find(call, levelId);
}

} // namespace warren::Hints
