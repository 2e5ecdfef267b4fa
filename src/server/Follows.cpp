#include "server/Follows.h"

#include "core/DateTimeExtensions.h"

#include <chrono>
#include <vector>

namespace warren::Follows {

namespace {

void Count(Database& data, const std::string& userId) {
    data.Run("UPDATE users SET data = json_set(data, "
             "'$.followingCount', (SELECT count(*) FROM follows WHERE follower = ?1), "
             "'$.followersCount', (SELECT count(*) FROM follows WHERE followed = ?1)) WHERE id = ?1",
             userId);
}

} // namespace

bool Begin(Database& data, const std::string& follower, const std::string& followed) {
    const std::string now = DateTimeHelper::NowISO8601String();
    const int added =
        data.Run("INSERT INTO follows (follower, followed, createdAt) VALUES (?, ?, ?) ON CONFLICT DO NOTHING",
                 follower, followed, now);
    Count(data, follower);
    Count(data, followed);
    return added > 0;
}

void End(Database& data, const std::string& follower, const std::string& followed) {
    data.Run("DELETE FROM follows WHERE follower = ? AND followed = ?", follower, followed);
    Count(data, follower);
    Count(data, followed);
}

bool EndBatch(Database& data, const std::string& userId) {
    constexpr int64_t BatchSize = 200;
    std::vector<std::string> others;
    Rows rows = data.Select("SELECT followed FROM follows WHERE follower = ?1 "
                            "UNION ALL SELECT follower FROM follows WHERE followed = ?1 LIMIT ?2",
                            userId, BatchSize);
    while (rows.Next())
        others.push_back(rows.Text(0));
    for (const std::string& other : others) {
        data.Run("DELETE FROM follows WHERE (follower = ?1 AND followed = ?2) OR (follower = ?2 AND followed = ?1)",
                 userId, other);
        Count(data, other);
    }
    return !others.empty();
}

} // namespace warren::Follows
