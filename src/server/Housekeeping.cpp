#include "server/Housekeeping.h"

#include "server/Answers.h"
#include "server/Sessions.h"

#include <ctime>

namespace warren::Housekeeping {

namespace {

// Who has played, built, got or begun anything may come back after years. Of others nothing is lost, but whoever has
// signed up may still read his letter. `last` is the one that it has come to; false once there are no more.
bool TidyUsers(Database& data, std::string& last, int64_t oldest) {
    constexpr int64_t Portion = 1000;
    constexpr int64_t ObjectsInNewLevel = 5;
    std::string next;
    if (Rows rows = data.Select(
            "SELECT max(id) FROM (SELECT id FROM users WHERE id > ifnull(?, '') ORDER BY id LIMIT ?)", last, Portion);
        rows.Next())
        next = rows.Text(0);
    if (next.empty())
        return false;
    data.Run("DELETE FROM users WHERE id > ifnull(?3, '') AND id <= ?4 "
             "AND email IS NULL AND deviceToken IS NOT NULL "
             "AND NOT EXISTS (SELECT 1 FROM sessions WHERE user = users.id AND usedAt > ?1) "
             "AND NOT EXISTS (SELECT 1 FROM letters WHERE user = users.id) "
             "AND NOT EXISTS (SELECT 1 FROM userLevelData WHERE user = users.id AND json ->> 'plays' > 0) "
             "AND NOT EXISTS (SELECT 1 FROM levels WHERE owner = users.id AND (published IS NOT NULL OR "
             "(SELECT total(value) FROM json_each(json, '$.objectCountByName')) > ?2)) "
             "AND NOT EXISTS (SELECT 1 FROM inventoryItems WHERE user = users.id) "
             "AND NOT EXISTS (SELECT 1 FROM claims WHERE user = users.id) "
             "AND NOT EXISTS (SELECT 1 FROM follows WHERE follower = users.id OR followed = users.id)",
             oldest, ObjectsInNewLevel, last, next);
    last = next;
    return true;
}

} // namespace

// In portions, between which others go on.
void Tidy(Database& data) {
    constexpr int64_t Day = 24 * 60 * 60;
    constexpr int64_t MostUsers = 20'000; // of more, somebody makes up most
    Sessions::EndOld(data);
    Answers::ForgetOld(data);
    const bool areMany = data.Select("SELECT 1 FROM users LIMIT 1 OFFSET ?", MostUsers).Next();
    const int64_t oldest = std::time(nullptr) - (areMany ? 1 : 30) * Day;
    for (std::string last; TidyUsers(data, last, oldest);)
        data.Rest();
}

} // namespace warren::Housekeeping
