#include "server/Letters.h"

#include "backend/AppConfig.h"
#include "core/DateTimeExtensions.h"
#include "server/HostNames.h"
#include "server/LevelUps.h"
#include "server/Mailbox.h"
#include "server/Passwords.h"
#include "server/Persons.h"
#include "server/Secrets.h"
#include "server/TryLimits.h"

#include <algorithm>
#include <array>
#include <ctime>
#include <utility>

namespace warren::Letters {

namespace {

constexpr int64_t SecondsADay = 24 * 60 * 60;
constexpr int64_t Lifetime = 15 * SecondsADay; // a club meets once a week, and at one meeting they are passed on

const std::string News = "news-";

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

// Whoever may have mistyped an address finds a letter to each that he has given, and so does whoever passes them on.
std::string NameOf(const std::string& purpose, const std::string& userId, const std::string& email) {
    constexpr size_t Enough = 8;
    std::string name = purpose + "-" + userId;
    return purpose == KindOf(Purpose::ConfirmEmail).name ? name + "-" + Secrets::Hash(email).substr(0, Enough) : name;
}

// Whether a link like that in the letter still leads somewhere. Letters of before name no address.
bool IsAlive(Database& data, const std::string& name) {
    const size_t dash = name.find('-');
    if (dash == name.npos)
        return false;
    const std::string purpose = name.substr(0, dash);
    const std::string userId = name.substr(dash + 1, name.find('-', dash + 1) - dash - 1);
    Rows links = data.Select("SELECT DISTINCT email FROM letters WHERE purpose = ? AND user = ?", purpose, userId);
    while (links.Next()) {
        if (NameOf(purpose, userId, links.Text(0)).starts_with(name))
            return true;
    }
    return false;
}

// Those to whoever has played go last.
void ThrowAwayOldest(const Call& call, const std::string& house, int64_t most) {
    Rows thrown = call.data.Select(
        "DELETE FROM letters WHERE token IN (SELECT token FROM letters WHERE house IS ? "
        "ORDER BY EXISTS (SELECT 1 FROM userLevelData WHERE user = letters.user AND "
        "(json ->> 'plays' > 0 OR json ->> 'wonAt' IS NOT NULL)) DESC, writtenAt DESC LIMIT -1 OFFSET ?) "
        "RETURNING purpose, user, email",
        house, most);
    while (thrown.Next()) {
        const std::string name = NameOf(thrown.Text(0), thrown.Text(1), thrown.Text(2));
        if (!IsAlive(call.data, name))
            call.mailbox.Remove(name); // or it is a later one
    }
}

// Anybody could fill the disk with letters to newcomers: those who count as one have so many, and where there are too
// many of all together, whoever has most.
void MakeWayForNext(const Call& call, const std::string& house) {
    constexpr int64_t MostOfHouse = 5000;
    constexpr int64_t MostOfAll = 50'000;
    ThrowAwayOldest(call, house, MostOfHouse - 1);
    if (!call.data.Select("SELECT 1 FROM letters LIMIT 1 OFFSET ?", MostOfAll - 1).Next())
        return;
    Rows largest = call.data.Select("SELECT house, count(*) FROM letters GROUP BY house ORDER BY 2 DESC LIMIT 1");
    largest.Next();
    ThrowAwayOldest(call, largest.Text(0), largest.Integer(1) - 1);
}

// All addresses by which letters reach the same reader: m.e+1@example.org is me@example.org.
std::string MailboxOf(const std::string& email) {
    const size_t at = std::min(email.find('@'), email.size());
    std::string name = email.substr(0, std::min(email.find('+'), at));
    std::erase(name, '.');
    return name + email.substr(at);
}

// Strangers' letters aren't there to lead anybody where they like: programs make a link of whatever looks like one.
std::string WithoutLinks(std::string name) {
    std::ranges::replace_if(name, [](char letter) { return letter == '.' || letter == '/' || letter == ':'; }, ' ');
    return name;
}

// 2024-03-05
std::string DayOf(int64_t secondsSince1970) {
    constexpr size_t Length = 10;
    return DateTimeExtensions::ToISO8601String(DateTime(std::chrono::seconds(secondsSince1970))).substr(0, Length);
}

// Strangers could have any number written to anybody: each for another account, or for one that wants to move there.
bool MayReachStranger(const Call& call, const Kind& kind, const std::string& mailbox) {
    return call.limits.firstLetters.Try(call.request.network + " " + kind.name + " " + mailbox) ||
           call.limits.lettersToStrangers.Try(mailbox);
}

// The last of so many will do. One that isn't there any more was passed on, or whoever runs the server has thrown it
// away: then he gets another where he plays, and anywhere else each hour.
bool HasEnough(const Call& call, const std::string& userId, const Kind& kind, const std::string& name) {
    constexpr int64_t MostADay = 10;
    constexpr int64_t SecondsAnHour = 60 * 60;
    const int64_t now = std::time(nullptr);
    Rows lately = call.data.Select("SELECT count(*), max(writtenAt) FROM letters "
                                   "WHERE user = ? AND purpose = ? AND writtenAt > ?",
                                   userId, kind.name, now - SecondsADay);
    lately.Next();
    if (lately.Integer(0) < MostADay)
        return false;
    return call.mailbox.Has(name) || (lately.Integer(1) > now - SecondsAnHour && !Passwords::IsHisDevice(call, userId));
}

// By whichever of these letters he gets his account: it asks for his password.
bool HasLetterToConfirm(const Call& call, const std::string& email) {
    return call.data
        .Select("SELECT 1 FROM letters WHERE email = ? AND purpose = ? AND writtenAt > ?", email,
                KindOf(Purpose::ConfirmEmail).name, std::time(nullptr) - SecondsADay)
        .Next();
}

} // namespace

// The name stands last: it may look like another one, or go on as what stands before it would. A stranger can take her
// name and win as much as she has, but can't have signed up when she did.
std::string About(const Call& call, const Player& player, const std::string& email) {
    constexpr auto Dot = " \u00b7 ";
    const User& user = player.user;
    std::string about = email + Dot;
    if (player.IsGuest() && player.memory.addressSince > 0)
        about += call.mailbox.Text("Letters/SIGNED_UP", user.language, DayOf(player.memory.addressSince)) + Dot;
    const std::string wins = std::to_string(LevelUps::WinsOf(call, user.id));
    return about + call.mailbox.Text("Letters/LEVELS_WON", user.language, wins) + Dot +
           WithoutLinks(user.usernameDisplay);
}

// A letter may be read on any machine in the house.
void Send(Call& call, const Player& player, Purpose purpose, const std::string& email) {
    const Kind& kind = KindOf(purpose);
    const int64_t now = std::time(nullptr);
    const std::string name = NameOf(kind.name, player.user.id, email);
    if (HasEnough(call, player.user.id, kind, name))
        return;
    const std::string mailbox = MailboxOf(email);
    const bool isKnownAsHis = !player.IsGuest() && purpose != Purpose::ChangeEmail;
    if (!isKnownAsHis && !MayReachStranger(call, kind, mailbox)) {
        if (purpose == Purpose::ChangeEmail)
            throw Refusal{429, "Errors/TOO_MANY_TRIES"};
        if (purpose == Purpose::NewPassword || HasLetterToConfirm(call, email) ||
            !call.limits.otherNames.Try(call.request.network + " " + mailbox))
            return;
    }
    const bool isOwn = Passwords::IsHisDevice(call, player.user.id);
    const bool isLimited = !isKnownAsHis || !isOwn; // else a classmate may have used up what a school can have
    if (!call.limits.letters.Try(call.request.network + " " + mailbox) ||
        (isLimited && !call.limits.lettersOfNetwork.Try(call.request.network)))
        throw Refusal{429, "Errors/TOO_MANY_TRIES"};
    const std::string token = Secrets::NewToken();
    const std::string house = Persons::Of(call, player.user.id);
    MakeWayForNext(call, house);
    call.data.Run(
        "INSERT INTO letters (token, user, purpose, writtenAt, email, house, isOwn) VALUES (?, ?, ?, ?, ?, ?, ?)",
        Secrets::Hash(token), player.user.id, kind.name, now, email, house, isOwn);
    const std::string address = call.hostNames.AddressForFriends(call.request.port) + kind.path + token;
    const std::string& language = player.user.language;
    const WebPage letter =
        call.mailbox.MakePage({.term = kind.text,
                               .language = language,
                               .condition = call.hostNames.IsOnlyHere() ? "Letters/KEEP_GAME_OPEN" : "",
                               .about = About(call, player, email),
                               .below = call.mailbox.Text(kind.link, language),
                               .address = address});
    call.afterwards = [before = std::move(call.afterwards), &mailbox = call.mailbox, name, letter] {
        before();
        mailbox.Put(name, letter);
    };
}

void SendNews(const Call& call, const Player& player) {
    const std::string name = News + player.user.id;
    if (player.IsGuest() || call.mailbox.Has(name) || !call.limits.news.Try(player.user.id))
        return;
    const std::string& language = player.user.language;
    // At home every link leads there.
    const std::string server =
        call.hostNames.IsOnlyHere() ? std::string() : "?server=" + call.hostNames.AddressForFriends(call.request.port);
    call.mailbox.PutLightly(
        name, call.mailbox.MakePage({.term = "Letters/NEWS",
                                     .language = language,
                                     .about = player.user.email + " \u00b7 " + player.user.usernameDisplay,
                                     .below = call.mailbox.Text("Links/OPEN", language),
                                     .address = AppConfig::Instance().url.deepLinkScheme + server}));
}

void RemoveNews(const Call& call) {
    call.mailbox.Remove(News + call.userId);
}

std::optional<Reader> FindReader(const Call& call, Purpose purpose) {
    Rows rows =
        call.data.Select("SELECT user, email, isOwn FROM letters WHERE token = ? AND purpose = ? AND writtenAt > ?",
                         Secrets::Hash(call.arguments[0]), KindOf(purpose).name, std::time(nullptr) - Lifetime);
    if (!rows.Next())
        return {};
    Reader reader{rows.Text(0), rows.Text(1), rows.Integer(2) != 0};
    // Whoever has the address has read a letter to it, maybe one that was written for another account.
    if (purpose != Purpose::NewPassword && !Players::FindOwner(call, reader.email).empty())
        return {};
    return reader;
}

void EndLinks(const Call& call, const std::string& userId) {
    call.data.Run("DELETE FROM letters WHERE user = ?", userId);
}

void EndLinksElsewhere(const Call& call, const std::string& userId, const std::string& email) {
    call.data.Run("DELETE FROM letters WHERE user = ? AND email IS NOT ?", userId, email);
}

void EndLinks(const Call& call, const std::string& userId, Purpose purpose) {
    call.data.Run("DELETE FROM letters WHERE user = ? AND purpose = ?", userId, KindOf(purpose).name);
}

void Withdraw(const Call& call, const std::string& userId, const std::string& email) {
    const std::string& purpose = KindOf(Purpose::ConfirmEmail).name;
    call.data.Run("DELETE FROM letters WHERE user = ? AND purpose = ? AND email = ?", userId, purpose, email);
    call.mailbox.Remove(NameOf(purpose, userId, email));
}

void RemoveAll(const Call& call, const User& user) {
    Rows addresses = call.data.Select("SELECT ? UNION SELECT email FROM letters WHERE user = ?", user.email, user.id);
    while (addresses.Next())
        Withdraw(call, user.id, addresses.Text(0));
    for (const Kind& kind : Kinds)
        call.mailbox.Remove(kind.name + "-" + user.id);
    call.mailbox.Remove(News + user.id);
}

void RemoveOld(Database& data, const Mailbox& mailbox) {
    constexpr size_t Portion = 500;
    data.Run("DELETE FROM letters WHERE writtenAt <= ? OR "
             "(purpose <> ? AND EXISTS (SELECT 1 FROM users WHERE users.email = letters.email))", // nobody else gets it
             std::time(nullptr) - Lifetime, KindOf(Purpose::NewPassword).name);
    size_t count = 0;
    for (const std::string& name : mailbox.Names()) {
        if (++count % Portion == 0)
            data.Rest();
        const bool isNeeded =
            name.starts_with(News)
                ? data.Select("SELECT 1 FROM notifications WHERE user = ? AND isSeen = 0", name.substr(News.size()))
                      .Next()
                : IsAlive(data, name);
        if (!isNeeded)
            mailbox.Remove(name);
    }
}

} // namespace warren::Letters
