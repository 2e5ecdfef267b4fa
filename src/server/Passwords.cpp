#include "server/Passwords.h"

#include "server/Secrets.h"
#include "server/Sessions.h"
#include "server/TryLimits.h"

#include <ctime>
#include <functional>
#include <utility>
#include <vector>

namespace warren::Passwords {

namespace {

// One try, which counts only if it was wrong.
class Try {
public:
    // Where the player has given his password before, only what is tried there counts.
    Try(const Call& call, const std::string& account, const std::string& userId) {
        TryLimits& limits = call.limits;
        const std::string& network = call.request.network;
        const bool isAllowed =
            IsOwnDevice(call, userId)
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

// Takes equally long for nobody.
void Check(const Call& call, const std::string& account, const std::string& id, const std::string& password) {
    const std::string hash = Stored(call, id);
    Try attempt(call, account, id);
    bool isRight = false;
    try {
        Meanwhile(call, [&] {
            static const std::string Nobody = Secrets::HashPassword(Secrets::NewToken());
            isRight = Secrets::IsPassword(password, hash.empty() ? Nobody : hash);
        });
    } catch (const Refusal&) {
        attempt.Forget();
        throw;
    }
    // It may have been changed meanwhile, to lock out whoever knows this one.
    isRight = isRight && call.data.Select("SELECT 1 FROM users WHERE id = ? AND password = ?", id, hash).Next();
    if (!isRight)
        throw Refusal{400, "Errors/WRONG_PASSWORD"};
    attempt.Succeed(call, id);
}

std::string FindOwner(const Call& call, const std::string& email, const std::string& password) {
    std::string id = Players::FindByEmail(call, email);
    Check(call, email, id, password);
    return id;
}

void CheckOwn(const Call& call, const Player& player, const std::string& password) {
    if (!player.IsGuest())
        FindOwner(call, player.user.email, password);
}

} // namespace warren::Passwords
