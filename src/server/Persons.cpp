#include "server/Persons.h"

#include "core/DateTimeExtensions.h"
#include "server/Plays.h"
#include "server/Secrets.h"

#include <chrono>
#include <utility>
#include <vector>

namespace warren::Persons {

namespace {

constexpr char GroupMark = '.'; // in no hash

bool IsGroup(std::string_view person) {
    return person.find(GroupMark) != person.npos;
}

// By the device on which fewest others have an account: one at home rather than one of a school. Anybody can say that
// he has as many as he likes, so a network has only few groups.
std::string GroupOf(Database& data, const std::string& userId, const std::string& network) {
    constexpr int MostOfNetwork = 3;
    Rows rows = data.Select("SELECT token FROM ownDevices own WHERE user = ? AND token NOT GLOB 'network *' "
                            "ORDER BY (SELECT count(*) FROM ownDevices WHERE token = own.token), token LIMIT 1",
                            userId);
    return rows.Next() ? network + GroupMark + std::to_string(rows.Text(0).back() % MostOfNetwork) : std::string();
}

void Move(Database& data, const std::string& userId, const std::string& person) {
    data.Run("UPDATE room SET house = ? WHERE user = ?", person, userId);
}

} // namespace

std::string Of(const Call& call, const std::string& userId) {
    Rows house = call.data.Select("SELECT house FROM room WHERE user = ?", userId);
    return house.Next() ? house.Text(0) : userId;
}

std::string OfNewcomer(const Call& call) {
    return Secrets::Hash(call.request.network);
}

void Part(Database& data, const std::string& first, const std::string& last) {
    constexpr std::chrono::hours FirstHours{12};
    constexpr int64_t DaysUntilKnown = 2;
    const std::string latest = DateTimeExtensions::ToISO8601String(std::chrono::system_clock::now() - FirstHours);
    std::vector<std::pair<std::string, std::string>> parting; // and as whom
    std::vector<std::pair<std::string, std::string>> waiting; // for their letters, and where they count until then
    {
        Rows rows = data.Select(
            "SELECT user, person, isConfirmed, house FROM (SELECT room.user, house, email IS NOT NULL AS isConfirmed, "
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
                waiting.emplace_back(rows.Text(0), rows.Text(3));
        }
    }
    for (const auto& [user, person] : parting)
        Move(data, user, person);
    for (const auto& [user, house] : waiting) {
        if (IsGroup(house) || Plays::DaysPlayed(data, user) < DaysUntilKnown)
            continue;
        const std::string group = GroupOf(data, user, house);
        if (!group.empty())
            Move(data, user, group);
    }
}

} // namespace warren::Persons
