#include "server/Passwords.h"

#include "server/EmailLinks.h"
#include "server/RateLimits.h"
#include "server/Secrets.h"
#include "server/Sessions.h"

#include <ctime>
#include <vector>

namespace warren::Passwords {

namespace {

std::string DeviceOf(const Call& call) {
    return Secrets::Hash(call.request.deviceToken);
}

bool IsKnownDevice(const Call& call, const std::string& email) {
    return call.data
        .Select("SELECT 1 FROM ownDevices own JOIN users ON users.id = own.user "
                "WHERE token = ? AND users.user ->> 'email' = ?",
                DeviceOf(call), email)
        .Next();
}

// Counts a player's try to enter the password, before the password is hashed. Throws a refusal after too many tries.
class Try {
public:
    Try(const Call& call, const std::string& email) : _limits(call.limits) {
        if (!IsKnownDevice(call, email))
            _network = call.request.network;
        _account = email + " " + (_network.empty() ? DeviceOf(call) : _network);
        // Checks the network's limit first, because a try that exceeds it must not count for the account.
        bool isAllowed = _network.empty() || _limits.passwordsOfNetwork.Try(_network);
        if (isAllowed && !_limits.passwords.Try(_account)) {
            _limits.passwordsOfNetwork.Forgive(_network);
            isAllowed = false;
        }
        if (!isAllowed)
            throw Refusal{429, "Errors/TOO_MANY_TRIES"};
    }

    // Call this if the password was right, so that the try doesn't count.
    void Forgive() const {
        _limits.passwords.Forgive(_account);
        _limits.passwordsOfNetwork.Forgive(_network);
    }

private:
    RateLimits& _limits;
    std::string _network; // empty on a device where the player has logged in
    std::string _account;
};

// Returns the account among `ids` that has this password. Empty if none has.
std::string FindAmong(const Call& call, const std::vector<std::string>& ids, const std::string& email,
                      const std::string& password) {
    const Try attempt(call, email);
    std::string hash;
    for (const std::string& id : ids) {
        const std::string stored = Stored(call, id);
        const std::string salt = stored.substr(0, stored.find('$') + 1);
        if (salt.empty())
            continue;
        // Hashes the password only once for old accounts with the same address, which also share a salt.
        if (!hash.starts_with(salt))
            call.Pause(call.workLimits.passwords,
                       [&] { hash = Secrets::HashPassword(password, salt.substr(0, salt.size() - 1)); });
        if (Stored(call, id) == hash) { // reads the password again, which may have changed during the hashing
            attempt.Forgive();
            return id;
        }
    }
    return {};
}

} // namespace

std::string Hash(const Call& call, const std::string& password) {
    std::string hash;
    call.Pause(call.workLimits.passwords, [&] { hash = Secrets::HashPassword(password, Secrets::NewToken()); });
    return hash;
}

std::string Stored(const Call& call, const std::string& userId) {
    Rows rows = call.data.Select("SELECT password FROM users WHERE id = ?", userId);
    return rows.Next() ? rows.Text(0) : std::string();
}

void Replace(const Call& call, const std::string& userId, const std::string& hash) {
    call.data.Run("UPDATE users SET password = ? WHERE id = ?", hash, userId);
    EmailLinks::RemoveAll(call, userId);
    Sessions::EndOthers(call.data, call.request, userId);
}

void RememberDevice(const Call& call, const std::string& userId) {
    constexpr int64_t MaxDevices = 20;
    if (call.request.deviceToken.empty())
        return;
    call.data.Run("INSERT OR REPLACE INTO ownDevices (user, token, usedAt) VALUES (?, ?, ?)", userId, DeviceOf(call),
                  static_cast<int64_t>(std::time(nullptr)));
    call.data.Run("DELETE FROM ownDevices WHERE user = ?1 AND token IN "
                  "(SELECT token FROM ownDevices WHERE user = ?1 ORDER BY usedAt DESC LIMIT -1 OFFSET ?2)",
                  userId, MaxDevices);
}

std::string FindAccount(const Call& call, const std::string& email, const std::string& password) {
    std::vector<std::string> ids;
    {
        Rows accounts = call.data.Select("SELECT id, password FROM users "
                                         "WHERE user ->> 'email' = ?1 AND password IS NOT NULL "
                                         "UNION SELECT id, password FROM earlierAddresses earlier "
                                         "JOIN users ON users.id = earlier.user WHERE earlier.email = ?1 "
                                         "ORDER BY password",
                                         email);
        while (accounts.Next())
            ids.push_back(accounts.Text(0));
    }
    return FindAmong(call, ids, email, password);
}

void Check(const Call& call, const Player& player, const std::string& password) {
    const std::string& id = player.user.id;
    const bool isRight =
        Stored(call, id).empty() ? password.empty() : !FindAmong(call, {id}, player.user.email, password).empty();
    if (!isRight)
        throw Refusal{400, Wrong};
}

} // namespace warren::Passwords
