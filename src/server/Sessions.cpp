#include "server/Sessions.h"

#include "server/Secrets.h"

#include <ctime>

namespace warren::Sessions {

namespace {

constexpr int64_t SecondsADay = 24 * 60 * 60;
constexpr int64_t Lifetime = 90 * SecondsADay;
constexpr int64_t SecondsOfGuest = 5 * 60; // how often to update the time when a guest was last seen

// Clients send back the cookie as they got it, attributes included.
std::string_view TokenIn(std::string_view cookie) {
    constexpr std::string_view Name = "session=";
    const size_t start = cookie.find(Name);
    if (start == cookie.npos)
        return {};
    const std::string_view value = cookie.substr(start + Name.size());
    return value.substr(0, value.find_first_of("; "));
}

std::string HashedCookie(const IncomingRequest& request) {
    return Secrets::Hash(TokenIn(request.cookie));
}

} // namespace

std::string Begin(Database& data, const std::string& userId, const std::string& hashedDevice) {
    // How many sessions a player can have besides the new one. A school class may share an account, and so need many.
    constexpr int64_t MostOthers = 99;
    const std::string token = Secrets::NewToken();
    const std::string id = Secrets::Hash(token);
    data.Run("DELETE FROM sessions WHERE user = ?1 AND id IN "
             "(SELECT id FROM sessions WHERE user = ?1 ORDER BY device IS ?3, usedAt DESC LIMIT -1 OFFSET ?2)",
             userId, MostOthers, hashedDevice);
    data.Run("INSERT INTO sessions (id, user, usedAt, device) VALUES (?, ?, ?, ?)", id, userId,
             static_cast<int64_t>(std::time(nullptr)), hashedDevice);
    return "session=" + token + "; Path=/; HttpOnly; SameSite=Strict";
}

void EndOld(Database& data) {
    data.Run("DELETE FROM sessions WHERE usedAt < ? AND EXISTS (SELECT 1 FROM users WHERE users.id = sessions.user AND "
             "password IS NOT NULL)",
             std::time(nullptr) - Lifetime);
}

std::string FindUserId(Database& data, const IncomingRequest& request) {
    const std::string session = HashedCookie(request);
    if (session.empty()) {
        Rows guest = data.Select("SELECT id FROM users WHERE deviceToken = ?", Secrets::Hash(request.deviceToken));
        return guest.Next() ? guest.Text(0) : std::string();
    }

    Rows rows = data.Select(
        "SELECT sessions.user, usedAt, password IS NULL FROM sessions JOIN users ON users.id = sessions.user "
        "WHERE sessions.id = ?",
        session);
    if (!rows.Next())
        return {};
    const int64_t now = std::time(nullptr);
    const bool isGuest = rows.Integer(2) != 0;
    if (!isGuest && rows.Integer(1) < now - Lifetime)
        return {};
    std::string user = rows.Text(0);
    if (rows.Integer(1) < now - (isGuest ? SecondsOfGuest : SecondsADay))
        data.Run("UPDATE sessions SET usedAt = ? WHERE id = ?", now, session);
    return user;
}

void End(Database& data, const IncomingRequest& request) {
    data.Run("DELETE FROM sessions WHERE id IN (SELECT other.id FROM sessions own JOIN sessions other USING (user) "
             "WHERE own.id = ? AND (other.id = own.id OR other.device = own.device))",
             HashedCookie(request));
}

void EndOthers(Database& data, const IncomingRequest& request, const std::string& userId) {
    data.Run("DELETE FROM sessions WHERE user = ? AND id IS NOT ?", userId, HashedCookie(request));
}

} // namespace warren::Sessions
