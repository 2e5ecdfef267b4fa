#include "server/Housekeeping.h"

#include "server/Answers.h"
#include "server/LevelRecords.h"
#include "server/Persons.h"
#include "server/Sessions.h"

#include <ctime>

namespace warren::Housekeeping {

namespace {

// `last` is the one that it has come to; false once there are no more.
bool TidyUsers(Database& data, std::string& last, int64_t oldest) {
    constexpr int64_t Portion = 1000;
    std::string next;
    if (Rows rows = data.Select(
            "SELECT max(id) FROM (SELECT id FROM users WHERE id > ifnull(?, '') ORDER BY id LIMIT ?)", last, Portion);
        rows.Next())
        next = rows.Text(0);
    if (next.empty())
        return false;
    data.Run(
        "DELETE FROM users WHERE id IN (SELECT id FROM idleGuests WHERE id > ifnull(?2, '') AND id <= ?3 "
        "AND NOT EXISTS (SELECT 1 FROM sessions WHERE user = idleGuests.id AND usedAt > ?1) "
        "AND NOT EXISTS (SELECT 1 FROM room WHERE user = idleGuests.id AND cameAt > ?1))", // he may have logged out
        oldest, last, next);
    Persons::Part(data, last, next);
    last = next;
    return true;
}

} // namespace

// In portions, between which others go on.
void Tidy(Database& data, const std::function<bool()>& isWanted) {
    constexpr int64_t Day = 24 * 60 * 60;
    constexpr int64_t MostUsers = 20'000; // of more, somebody makes up most
    Sessions::EndOld(data);
    Answers::ForgetOld(data);
    LevelRecords::ForgetGone(data);
    const bool areMany = data.Select("SELECT 1 FROM users LIMIT 1 OFFSET ?", MostUsers).Next();
    const int64_t oldest = std::time(nullptr) - (areMany ? 1 : 30) * Day;
    for (std::string last; (!isWanted || isWanted()) && TidyUsers(data, last, oldest);)
        data.Rest();
}

} // namespace warren::Housekeeping
