#include "server/Passwords.h"

#include "server/Secrets.h"
#include "server/Sessions.h"
#include "server/TryLimits.h"

#include <ctime>
#include <functional>

namespace warren::Passwords {

namespace {

std::string DeviceOf(const Call& call) {
    return Secrets::Hash(call.request.deviceToken);
}

// Who with this address is logged in on the device, or has given his password there. Empty for nobody.
std::string FindKnown(const Call& call, const std::string& email) {
    Rows known =
        call.data.Select("SELECT id FROM users WHERE user ->> 'email' = ?1 AND id IN "
                         "(SELECT ?2 UNION SELECT user FROM ownDevices WHERE token = ?3) ORDER BY email IS NULL",
                         email, call.userId, DeviceOf(call));
    return known.Next() ? known.Text(0) : std::string();
}

// `find` tells by its hash whose the password is. It may have been changed while it was stretched.
std::string Prove(const Call& call, const std::string& email, const std::string& password,
                  const std::function<std::string(const std::string& hash)>& find) {
    const Refusal tooMany{429, "Errors/TOO_MANY_TRIES"};
    Patience& patience = call.limits.passwords;
    const std::string onDevice = email + " " + DeviceOf(call);
    const std::string inNetwork = email + " " + call.request.network;
    const std::string known = FindKnown(call, email);
    const bool mayOnDevice = !known.empty() && patience.Try(onDevice);
    const bool mayInNetwork = patience.Try(inNetwork);
    const auto forget = [&] {
        if (mayOnDevice)
            patience.Forgive(onDevice);
        if (mayInNetwork)
            patience.Forgive(inNetwork);
    };
    if (!mayOnDevice && !mayInNetwork)
        throw tooMany;
    std::string id;
    try {
        id = find(Hash(call, password, email));
    } catch (...) { // it was neither right nor wrong
        forget();
        throw;
    }
    if (!mayInNetwork && (id.empty() || !IsHisDevice(call, id)))
        throw tooMany;
    if (id.empty())
        throw Refusal{400, Wrong};
    forget();
    NoteDevice(call, id);
    return id;
}

// The first accounts had a salt of their own. Gives them that of their address.
std::string FindWithOwnSalt(const Call& call, const std::string& email, const std::string& password,
                            const std::string& hash) {
    const std::string owner = Players::FindOwner(call, email);
    const std::string stored = Stored(call, owner);
    const std::string salt = stored.substr(0, stored.find('$'));
    if (salt.empty() || hash.starts_with(salt) || Secrets::HashPassword(password, salt) != stored)
        return {};
    call.data.Run("UPDATE users SET password = ? WHERE id = ?", hash, owner);
    return owner;
}

} // namespace

// Whoever asks may have been logged out meanwhile, and mustn't change the account then.
std::string Hash(const Call& call, const std::string& password, const std::string& email) {
    std::string hash;
    call.Pause(call.workLimits.passwords, [&] { hash = Secrets::HashPassword(password, Secrets::Hash(email)); });
    if (!call.userId.empty() && Sessions::WhoAsks(call.data, call.request) != call.userId)
        throw Refusal{401, "Errors/SESSION_ENDED"};
    return hash;
}

std::string Stored(const Call& call, const std::string& userId) {
    Rows rows = call.data.Select("SELECT password FROM users WHERE id = ?", userId);
    return rows.Next() ? rows.Text(0) : std::string();
}

void NoteDevice(const Call& call, const std::string& userId) {
    constexpr int64_t Most = 20;
    if (call.request.deviceToken.empty()) // browsers don't say which device they are
        return;
    call.data.Run("INSERT OR REPLACE INTO ownDevices (user, token, usedAt) VALUES (?, ?, ?)", userId, DeviceOf(call),
                  static_cast<int64_t>(std::time(nullptr)));
    call.data.Run("DELETE FROM ownDevices WHERE user = ?1 AND token IN "
                  "(SELECT token FROM ownDevices WHERE user = ?1 ORDER BY usedAt DESC LIMIT -1 OFFSET ?2)",
                  userId, Most);
}

bool IsHisDevice(const Call& call, const std::string& userId) {
    return userId == call.userId ||
           call.data.Select("SELECT 1 FROM ownDevices WHERE user = ? AND token = ?", userId, DeviceOf(call)).Next();
}

std::string FindOwner(const Call& call, const std::string& email, const std::string& password) {
    return Prove(call, email, password, [&](const std::string& hash) {
        const std::string id = Players::FindAccount(call, email, hash);
        return id.empty() ? FindWithOwnSalt(call, email, password, hash) : id;
    });
}

void CheckOwn(const Call& call, const Player& player, const std::string& password) {
    const std::string& id = player.user.id;
    if (!Stored(call, id).empty())
        Prove(call, player.user.email, password,
              [&](const std::string& hash) { return Stored(call, id) == hash ? id : std::string(); });
    else if (!password.empty()) // it is somebody else's, who was here before him
        throw Refusal{400, Wrong};
}

bool IsOwn(const Call& call, const Player& player, const std::string& password) {
    try {
        CheckOwn(call, player, password);
        return true;
    } catch (const Refusal& refusal) {
        if (refusal.term != Wrong)
            throw;
        return false;
    }
}

} // namespace warren::Passwords
