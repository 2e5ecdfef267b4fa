#include "server/Passwords.h"

#include "server/Secrets.h"
#include "server/Sessions.h"
#include "server/TryLimits.h"

#include <algorithm>
#include <ctime>
#include <functional>
#include <iterator>
#include <utility>
#include <vector>

namespace warren::Passwords {

namespace {

// In which a player gives his password, hashed. Many get another network each day, so networks are told apart from
// devices.
std::string DeviceOf(const Call& call) {
    return Secrets::Hash(call.request.deviceToken);
}

std::string NetworkOf(const Call& call) {
    return "network " + Secrets::Hash(call.request.network);
}

// Whoever tries an account here, as its owner may after many others have elsewhere.
std::string VisitorOf(const Call& call, const std::string& account) {
    return account + " " + call.request.network;
}

// Whether each of them has given his password on this device, or in this network. One who guesses at the others may be
// among them.
bool AreKnownIn(const Call& call, const std::vector<std::string>& userIds, const std::string& place) {
    return !userIds.empty() && std::ranges::all_of(userIds, [&](const std::string& id) {
        return call.data.Select("SELECT 1 FROM ownDevices WHERE user = ? AND token = ?", id, place).Next();
    });
}

// One try, which counts only if it was wrong.
class Try {
public:
    // On a device where the player has given his password before, only what is tried there counts.
    Try(const Call& call, const std::string& account, const std::vector<std::string>& userIds) {
        TryLimits& limits = call.limits;
        const std::string device = DeviceOf(call);
        _isOnOwnDevice = AreKnownIn(call, userIds, device);
        const bool isAllowed =
            _isOnOwnDevice ? Count(limits.account, account + " " + device)
                           : (Count(limits.visitor, VisitorOf(call, account)) || Count(limits.account, account)) &&
                                 MayGuessOn(call, device) && MayGuess(call, userIds);
        if (!isAllowed) {
            Forget();
            throw Refusal{429, "Errors/TOO_MANY_TRIES"};
        }
    }

    bool IsOnOwnDevice() const { return _isOnOwnDevice; }

    void Succeed(const Call& call, const std::string& userId) {
        Forget();
        call.turn.GetAsker().HasProved(userId);
        NotePlaces(call, userId);
    }

    // It was neither right nor wrong.
    void Forget() {
        for (const auto& [patience, who] : _counted)
            patience->Forgive(who);
    }

private:
    // Browsers don't say which device they are.
    bool MayGuessOn(const Call& call, const std::string& device) {
        return call.request.deviceToken.empty() ||
               Count(call.limits.guessesOfDevice, call.request.network + " " + device);
    }

    // One who guesses mustn't keep out those beside him. So his network waits only for passwords that could have been
    // right, and whoever has logged in there before doesn't.
    bool MayGuess(const Call& call, const std::vector<std::string>& userIds) {
        const std::string& network = call.request.network;
        if (userIds.empty())
            return call.limits.guesses.Try(network, 0);
        return AreKnownIn(call, userIds, NetworkOf(call)) || Count(call.limits.guesses, network);
    }

    bool Count(Patience& patience, std::string who) {
        if (!patience.Try(who))
            return false;
        _counted.emplace_back(&patience, std::move(who));
        return true;
    }

    bool _isOnOwnDevice;
    std::vector<std::pair<Patience*, std::string>> _counted;
};

// Others go on while the password is stretched. One of them may have ended the session of whoever asks, who mustn't
// change the account then.
void Meanwhile(const Call& call, const std::function<void()>& stretch) {
    call.Pause([&] {
        const Turns::Turn turn(call.turn.GetAsker(), Turns::Of::Passwords);
        stretch();
    });
    if (!call.userId.empty() && Sessions::WhoAsks(call.data, call.request) != call.userId)
        throw Refusal{401, "Errors/SESSION_ENDED"};
}

// Whose password it is, for this address of his. The account can be called as one likes. Takes as long for nobody as
// for one.
std::string FindAmong(const Call& call, const std::string& account, const std::vector<std::string>& userIds,
                      const std::string& password, const std::string& email = {}) {
    const auto stored = [&](const std::string& id) { return Stored(call, id, email); };
    std::vector<std::string> hashes;
    std::ranges::transform(userIds, std::back_inserter(hashes), stored);
    Try attempt(call, account, userIds);
    if (attempt.IsOnOwnDevice())
        call.turn.GetAsker().ReturnsTo(userIds.front());
    size_t found = 0;
    try {
        Meanwhile(call, [&] {
            if (hashes.empty())
                Secrets::HashPassword(password, Secrets::NewToken());
            found = Secrets::FindPassword(password, hashes);
        });
    } catch (const Refusal&) {
        attempt.Forget();
        throw;
    }
    // It may have been changed meanwhile, to lock out whoever knows this one.
    if (found == hashes.size() || stored(userIds[found]) != hashes[found])
        throw Refusal{400, Wrong};
    attempt.Succeed(call, userIds[found]);
    return userIds[found];
}

// A wrong one is an answer here, not a refusal.
bool IsOfAccount(const Call& call, const std::string& account, const std::string& userId, const std::string& password) {
    try {
        FindAmong(call, account, {userId}, password);
        return true;
    } catch (const Refusal& refusal) {
        if (refusal.term != Wrong)
            throw;
        return false;
    }
}

// Somebody may have moved to an address with which another one had begun an account, and both have one password.
bool MeansOwner(const Call& call, const std::string& owner, const std::string& beginner, const std::string& hash) {
    return Stored(call, owner) == hash && (IsHisDevice(call, owner) || !IsHisDevice(call, beginner));
}

} // namespace

std::string Hash(const Call& call, const std::string& password, const std::string& email) {
    std::string hash;
    Meanwhile(call, [&] { hash = Secrets::HashPassword(password, Secrets::Hash(email)); });
    return hash;
}

void NotePlaces(const Call& call, const std::string& userId) {
    constexpr int64_t MostOfEachKind = 20;
    const auto note = [&](const std::string& place) {
        call.data.Run("INSERT OR REPLACE INTO ownDevices (user, token, usedAt) VALUES (?, ?, ?)", userId, place,
                      static_cast<int64_t>(std::time(nullptr)));
    };
    note(NetworkOf(call));
    if (!call.request.deviceToken.empty())
        note(DeviceOf(call));
    call.data.Run(
        "DELETE FROM ownDevices WHERE user = ?1 AND token IN (SELECT token FROM "
        "(SELECT token, row_number() OVER (PARTITION BY token GLOB 'network *' ORDER BY usedAt DESC) AS place "
        "FROM ownDevices WHERE user = ?1) WHERE place > ?2)",
        userId, MostOfEachKind);
}

void ForgiveTriesHere(const Call& call, const std::string& email) {
    constexpr int64_t All = 10;
    call.limits.visitor.Forgive(VisitorOf(call, email), All);
}

bool IsHisDevice(const Call& call, const std::string& userId) {
    return userId == call.userId || AreKnownIn(call, {userId}, DeviceOf(call));
}

bool IsKnownHere(const Call& call, const std::string& userId) {
    return IsHisDevice(call, userId) || AreKnownIn(call, {userId}, NetworkOf(call));
}

std::string Stored(const Call& call, const std::string& userId) {
    Rows rows = call.data.Select("SELECT password FROM users WHERE id = ?", userId);
    return rows.Next() ? rows.Text(0) : std::string();
}

std::string Stored(const Call& call, const std::string& userId, const std::string& email) {
    Rows earlier =
        call.data.Select("SELECT password FROM earlierAddresses WHERE user = ? AND email = ?", userId, email);
    return earlier.Next() ? earlier.Text(0) : Stored(call, userId);
}

void Check(const Call& call, const std::string& userId, const std::string& password) {
    FindAmong(call, userId, {userId}, password);
}

bool IsOf(const Call& call, const std::string& userId, const std::string& password) {
    return IsOfAccount(call, userId, userId, password);
}

std::string FindOwner(const Call& call, const std::string& email, const std::string& password) {
    std::string owner = Players::FindOwner(call, email);
    const auto isOwners = [&] { return !owner.empty() && IsOfAccount(call, email, owner, password); };
    const bool isShared = !Players::FindBegun(call, email).empty();
    if (!isShared && isOwners())
        return owner;
    const std::string hash = Hash(call, password, email);
    const std::vector<std::string> begun = Players::FindBegun(call, email, hash);
    const std::string account = "begun with " + email; // they have tries of their own
    const bool isBeginners = !begun.empty() && Stored(call, begun.front(), email) == hash;
    if (isBeginners && !MeansOwner(call, owner, begun.front(), hash)) {
        Try(call, account, {begun.front()}).Succeed(call, begun.front()); // it is no guess at the others'
        return begun.front();
    }
    if (isShared && isOwners())
        return owner;
    if (!owner.empty() && begun.empty())
        throw Refusal{400, Wrong};
    return FindAmong(call, account, begun, password, email);
}

std::string FindBeginner(const Call& call, const std::string& email, const std::string& writtenFor,
                         const std::string& password, const std::string& hash) {
    std::vector<std::string> ids = Players::FindBegun(call, email, hash);
    const bool isKnown = !ids.empty() && Stored(call, ids.front(), email) == hash;
    if (!isKnown) {
        std::erase(ids, writtenFor);
        ids.insert(ids.begin(), writtenFor);
    }
    return FindAmong(call, writtenFor, ids, password);
}

void CheckOwn(const Call& call, const Player& player, const std::string& password) {
    if (!player.IsGuest())
        FindAmong(call, player.user.email, {player.user.id}, password);
    else if (!Stored(call, player.user.id).empty()) // he hasn't read his letter yet
        Check(call, player.user.id, password);
    else if (!password.empty()) // it is somebody else's, who was here before him
        throw Refusal{400, Wrong};
}

} // namespace warren::Passwords
