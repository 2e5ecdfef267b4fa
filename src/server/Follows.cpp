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

void EndAll(Database& data, const std::string& userId) {
    std::vector<std::string> others;
    {
        Rows rows = data.Select("SELECT followed FROM follows WHERE follower = ?1 "
                                "UNION SELECT follower FROM follows WHERE followed = ?1",
                                userId);
        while (rows.Next())
            others.push_back(rows.Text(0));
    }
    data.Run("DELETE FROM follows WHERE follower = ?1 OR followed = ?1", userId);
    for (const std::string& other : others)
        Count(data, other);
}

} // namespace warren::Follows
