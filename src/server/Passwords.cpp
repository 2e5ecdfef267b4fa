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

// One try, which counts only if it was wrong.
class Try {
public:
    // Where one of the players has given his password before, only what is tried there counts.
    Try(const Call& call, const std::string& account, const std::vector<std::string>& userIds) {
        TryLimits& limits = call.limits;
        const std::string& network = call.request.network;
        const bool isAllowed =
            std::ranges::any_of(userIds, [&](const std::string& id) { return IsOwnDevice(call, id); })
                ? Count(limits.account, account + " " + Secrets::Hash(call.request.deviceToken))
                : (Count(limits.visitor, account + " " + network) || Count(limits.account, account)) &&
                      Count(limits.guesses, network);
        if (!isAllowed) {
            Forget();
            throw Refusal{429, "Errors/TOO_MANY_TRIES"};
        }
    }

    void Succeed(const Call& call, const std::string& userId) {
        Forget();
        NoteDevice(call, userId);
    }

    // It was neither right nor wrong.
    void Forget() {
        for (const auto& [patience, who] : _counted)
            patience->Forgive(who);
    }

private:
    static bool IsOwnDevice(const Call& call, const std::string& userId) {
        return call.data
            .Select("SELECT 1 FROM ownDevices WHERE user = ? AND token = ?", userId,
                    Secrets::Hash(call.request.deviceToken))
            .Next();
    }

    static void NoteDevice(const Call& call, const std::string& userId) {
        constexpr int64_t MostOfAPlayer = 20;
        if (call.request.deviceToken.empty())
            return;
        call.data.Run("INSERT OR REPLACE INTO ownDevices (user, token, usedAt) VALUES (?, ?, ?)", userId,
                      Secrets::Hash(call.request.deviceToken), static_cast<int64_t>(std::time(nullptr)));
        call.data.Run("DELETE FROM ownDevices WHERE user = ?1 AND token IN "
                      "(SELECT token FROM ownDevices WHERE user = ?1 ORDER BY usedAt DESC LIMIT -1 OFFSET ?2)",
                      userId, MostOfAPlayer);
    }

    bool Count(Patience& patience, std::string who) {
        if (!patience.Try(who))
            return false;
        _counted.emplace_back(&patience, std::move(who));
        return true;
    }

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

// Whose password it is. The account can be called as one likes. Takes as long for nobody as for one.
std::string FindAmong(const Call& call, const std::string& account, const std::vector<std::string>& userIds,
                      const std::string& password) {
    std::vector<std::string> hashes;
    std::ranges::transform(userIds, std::back_inserter(hashes), [&](const auto& id) { return Stored(call, id); });
    Try attempt(call, account, userIds);
    size_t found = 0;
    try {
        Meanwhile(call, [&] {
            static const std::string Nobody = Secrets::HashPassword(Secrets::NewToken());
            if (hashes.empty())
                Secrets::IsPassword(password, Nobody);
            while (found < hashes.size() && !Secrets::IsPassword(password, hashes[found]))
                ++found;
        });
    } catch (const Refusal&) {
        attempt.Forget();
        throw;
    }
    // It may have been changed meanwhile, to lock out whoever knows this one.
    if (found == hashes.size() || Stored(call, userIds[found]) != hashes[found])
        throw Refusal{400, "Errors/WRONG_PASSWORD"};
    attempt.Succeed(call, userIds[found]);
    return userIds[found];
}

} // namespace

std::string Hash(const Call& call, const std::string& password) {
    std::string hash;
    Meanwhile(call, [&] { hash = Secrets::HashPassword(password); });
    return hash;
}

std::string Stored(const Call& call, const std::string& userId) {
    Rows rows = call.data.Select("SELECT password FROM users WHERE id = ?", userId);
    return rows.Next() ? rows.Text(0) : std::string();
}

void Check(const Call& call, const std::string& userId, const std::string& password) {
    FindAmong(call, userId, {userId}, password);
}

std::string FindOwner(const Call& call, const std::string& email, const std::string& password) {
    return FindAmong(call, email, Players::FindByEmail(call, email), password);
}

void CheckOwn(const Call& call, const Player& player, const std::string& password) {
    if (!player.IsGuest())
        FindOwner(call, player.user.email, password);
    else if (!Stored(call, player.user.id).empty()) // he hasn't read his letter yet
        Check(call, player.user.id, password);
}

} // namespace warren::Passwords
