#include "server/Persons.h"

#include "core/DateTimeExtensions.h"
#include "server/Network.h"
#include "server/Plays.h"
#include "server/Secrets.h"

#include <chrono>
#include <utility>
#include <vector>

namespace warren::Persons {

std::string Of(const Call& call, const std::string& userId) {
    Rows house = call.data.Select("SELECT house FROM room WHERE user = ?", userId);
    return house.Next() ? house.Text(0) : userId;
}

std::string OfNewcomer(const Call& call) {
    return Secrets::Hash(Network::Around(call.request.network));
}

void Part(Database& data, const std::string& first, const std::string& last) {
    constexpr std::chrono::hours FirstHours{12};
    constexpr int64_t DaysUntilKnown = 2;
    const std::string latest = DateTimeExtensions::ToISO8601String(std::chrono::system_clock::now() - FirstHours);
    std::vector<std::pair<std::string, std::string>> parting; // and as whom
    std::vector<std::string> waiting;                         // for their letters
    {
        Rows rows = data.Select(
            "SELECT user, person, isConfirmed FROM (SELECT room.user, house, email IS NOT NULL AS isConfirmed, "
            "ifnull((SELECT id FROM users other WHERE other.mailbox = account.mailbox "
            "ORDER BY other.user ->> 'confirmedAt', id LIMIT 1), account.id) AS person "
            "FROM room JOIN users account ON account.id = room.user WHERE account.id >= ifnull(?, '') "
            "AND account.id <= ? AND house <> account.id AND account.user ->> 'email' <> '' "
            "AND (email IS NULL OR account.user ->> 'confirmedAt' < ?)) WHERE house <> person",
            first, last, latest);
        while (rows.Next()) {
            if (rows.Integer(2) != 0)
                parting.emplace_back(rows.Text(0), rows.Text(1));
            else
                waiting.push_back(rows.Text(0));
        }
    }
    for (const std::string& user : waiting) {
        if (Plays::DaysPlayed(data, user) >= DaysUntilKnown)
            parting.emplace_back(user, user);
    }
    for (const auto& [user, person] : parting) {
        data.Run("UPDATE room SET house = ? WHERE user = ?", person, user);
        if (person == user) // from now on all counts that he has said of levels
            data.Run("UPDATE userLevelData SET house = ?1 WHERE user = ?1 AND json ->> 'plays' > 0 "
                     "AND EXISTS (SELECT 1 FROM visitedLevels WHERE level = userLevelData.level AND owner <> ?1)",
                     user);
    }
}

} // namespace warren::Persons
