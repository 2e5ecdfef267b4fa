#include "server/EmailLinks.h"

#include "backend/AppConfig.h"
#include "server/HostNames.h"
#include "server/LevelUps.h"
#include "server/Outbox.h"
#include "server/RateLimits.h"
#include "server/Secrets.h"
#include "server/Translations.h"
#include "server/WebPage.h"

#include <algorithm>
#include <array>
#include <ctime>
#include <utility>

namespace warren::EmailLinks {

namespace {

constexpr int64_t Lifetime =
    int64_t{15} * 24 * 60 * 60; // 15 days in seconds: a club that meets weekly may need two meetings

const std::string News = "news";

struct Kind {
    std::string name;
    std::string path;
    std::string_view text;
    std::string_view link;
};

const std::array Kinds = {
    Kind{"confirm", "/confirmEmail/", "Letters/CONFIRM", "Letters/CONFIRM_LINK"},
    Kind{"email", "/changeEmail/", "Letters/CHANGE_EMAIL", "Letters/CONFIRM_LINK"},
    Kind{"password", "/newPassword/", "Letters/PASSWORD", "Letters/PASSWORD_LINK"},
};

const Kind& KindOf(Purpose purpose) {
    return Kinds.at(static_cast<size_t>(purpose));
}

std::string NameOf(const std::string& kind, const std::string& userId) {
    return kind + "-" + userId;
}

// Keeps at most 50,000 e-mails, because anyone can cause them without a login. Deletes the oldest to make room for a
// new one.
void DeleteOldestIfFull(const Call& call) {
    constexpr int64_t MaxEmails = 50'000;
    if (!call.data.Select("SELECT 1 FROM letters LIMIT 1 OFFSET ?", MaxEmails - 1).Next())
        return;
    Rows oldest = call.data.Select("DELETE FROM letters WHERE token = "
                                   "(SELECT token FROM letters ORDER BY writtenAt LIMIT 1) RETURNING purpose, user");
    if (oldest.Next())
        call.outbox.Remove(NameOf(oldest.Text(0), oldest.Text(1)));
}

// Removes what e-mail programs would turn into a link, such as "evil.com", since anyone can choose a name.
std::string WithoutLinks(std::string name) {
    std::ranges::replace_if(name, [](char letter) { return letter == '.' || letter == '/' || letter == ':'; }, ' ');
    return name;
}

// Whether the player already has an e-mail of this kind in the outbox, with a link that is still valid.
bool IsWaiting(const Call& call, const std::string& userId, const std::string& kind, const std::string& email) {
    return call.outbox.Has(NameOf(kind, userId)) &&
           call.data
               .Select("SELECT 1 FROM letters WHERE user = ? AND purpose = ? AND email = ? AND writtenAt > ?", userId,
                       kind, email, std::time(nullptr) - Lifetime)
               .Next();
}

} // namespace

// The name stands last: otherwise a player could choose a name that looks like the address or the number of wins.
std::string About(const Call& call, const Player& player, const std::string& email) {
    constexpr auto Dot = " \u00b7 ";
    const User& user = player.user;
    const std::string wins = std::to_string(LevelUps::WinsOf(call, user.id));
    return email + Dot + call.translations.Text("Letters/LEVELS_WON", user.language, wins) + Dot +
           WithoutLinks(user.usernameDisplay);
}

// The link has the address by which other machines reach this server, because the player may read the e-mail on any of
// them.
void Send(Call& call, const Player& player, Purpose purpose, const std::string& email) {
    const Kind& kind = KindOf(purpose);
    const std::string& userId = player.user.id;
    const std::string name = NameOf(kind.name, userId);
    if (IsWaiting(call, userId, kind.name, email))
        return;
    if (!call.limits.letters.Try(name))
        throw Refusal{429, "Errors/TOO_MANY_TRIES"};
    DeleteOldestIfFull(call);
    call.data.Run("DELETE FROM letters WHERE user = ? AND purpose = ? AND email <> ?", userId, kind.name, email);
    const std::string token = Secrets::NewToken();
    call.data.Run("INSERT INTO letters (token, user, purpose, writtenAt, email) VALUES (?, ?, ?, ?, ?)",
                  Secrets::Hash(token), userId, kind.name, static_cast<int64_t>(std::time(nullptr)), email);
    const std::string& language = player.user.language;
    const WebPage letter = MakePage(
        call.translations, {.term = kind.text,
                            .language = language,
                            .condition = call.hostNames.IsOnlyHere() ? "Letters/KEEP_GAME_OPEN" : "",
                            .about = About(call, player, email),
                            .below = call.translations.Text(kind.link, language),
                            .address = call.hostNames.ReachableAddress(call.request.port) + kind.path + token});
    call.afterwards = [before = std::move(call.afterwards), &outbox = call.outbox, name, letter] {
        before();
        outbox.Put(name, letter);
    };
}

void SendNews(const Call& call, const Player& player) {
    const std::string name = NameOf(News, player.user.id);
    if (player.user.email.empty() || call.outbox.Has(name) || !call.limits.news.Try(player.user.id))
        return;
    const std::string& language = player.user.language;
    // The link names the server, unless only this machine can reach it.
    const std::string server =
        call.hostNames.IsOnlyHere() ? std::string() : "?server=" + call.hostNames.ReachableAddress(call.request.port);
    call.outbox.PutLightly(
        name, MakePage(call.translations,
                       {.term = "Letters/NEWS",
                        .language = language,
                        .about = player.user.email + " \u00b7 " + WithoutLinks(player.user.usernameDisplay),
                        .below = call.translations.Text("Links/OPEN", language),
                        .address = AppConfig::Instance().url.deepLinkScheme + server}));
}

void RemoveNews(const Call& call) {
    call.outbox.Remove(NameOf(News, call.userId));
}

std::optional<Reader> FindReader(const Call& call, Purpose purpose) {
    Rows rows = call.data.Select("SELECT user, email FROM letters WHERE token = ? AND purpose = ? AND writtenAt > ?",
                                 Secrets::Hash(call.arguments[0]), KindOf(purpose).name, std::time(nullptr) - Lifetime);
    if (!rows.Next())
        return {};
    return Reader{rows.Text(0), rows.Text(1)};
}

void RemoveAll(const Call& call, const std::string& userId) {
    call.data.Run("DELETE FROM letters WHERE user = ?", userId);
    for (const Kind& kind : Kinds)
        call.outbox.Remove(NameOf(kind.name, userId));
    call.outbox.Remove(NameOf(News, userId));
}

void RemoveOld(Database& data, const Outbox& outbox) {
    constexpr size_t BatchSize = 500;
    data.Run("DELETE FROM letters WHERE writtenAt <= ?", std::time(nullptr) - Lifetime);
    size_t count = 0;
    for (const std::string& name : outbox.Names()) {
        if (++count % BatchSize == 0)
            data.Yield();
        const size_t dash = name.find('-');
        const std::string kind = name.substr(0, dash);
        // The name is "kind-player". Older versions added a third part after another dash.
        const std::string userId = name.substr(dash + 1, name.find('-', dash + 1) - dash - 1);
        const bool isNeeded =
            kind == News ? data.Select("SELECT 1 FROM notifications WHERE user = ? AND isSeen = 0", userId).Next()
                         : data.Select("SELECT 1 FROM letters WHERE user = ? AND purpose = ?", userId, kind).Next();
        if (!isNeeded)
            outbox.Remove(name);
    }
}

} // namespace warren::EmailLinks
