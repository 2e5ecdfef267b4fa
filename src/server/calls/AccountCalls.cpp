#include "backend/records/Login.h"
#include "backend/records/UserAppSession.h"
#include "core/DateTimeExtensions.h"
#include "core/StringExtensions.h"
#include "engine/Utf16.h"
#include "server/Answers.h"
#include "server/Changes.h"
#include "server/Follows.h"
#include "server/Items.h"
#include "server/Letters.h"
#include "server/LevelUps.h"
#include "server/Network.h"
#include "server/Passwords.h"
#include "server/Persons.h"
#include "server/Players.h"
#include "server/Plays.h"
#include "server/Room.h"
#include "server/Router.h"
#include "server/Secrets.h"
#include "server/Sessions.h"
#include "server/ShownPages.h"
#include "server/TryLimits.h"
#include "server/VisibleText.h"
#include "server/calls/Calls.h"

#include <algorithm>
#include <chrono>
#include <ctime>
#include <iterator>
#include <optional>
#include <thread>
#include <utility>
#include <vector>

namespace warren {

namespace {

constexpr size_t ShortestPassword = 8;
constexpr size_t LongestPassword = 64;
constexpr size_t ShortestDeviceToken = 16;
constexpr int64_t MostAppSessions = 20; // of a player

// As it is kept. What can't be seen in a name would turn the text around it, or make two look alike.
std::string CheckName(const std::string& sent) {
    std::string name = StringExtensions::Trim(VisibleText(sent));
    if (StringExtensions::IsInvisible(name) || ToUtf16(name).size() > Players::LongestName)
        throw Refusal{400, "Errors/LENGTH_USERNAME", RequestError::Code::InvalidLength};
    // Names are shown as rich text.
    const bool isPlain = std::none_of(
        name.begin(), name.end(), [](unsigned char letter) { return letter < ' ' || letter == '<' || letter == '>'; });
    if (!isPlain)
        throw Refusal{400, "Errors/CHARACTER_USERNAME", RequestError::Code::InvalidCharacter};
    return name;
}

void CheckNewPassword(const std::string& password) {
    const size_t length = ToUtf16(password).size();
    if (length < ShortestPassword || length > LongestPassword)
        throw Refusal{400, "Errors/LENGTH_PASSWORD", RequestError::Code::InvalidLength};
}

// Only whoever has confirmed an address keeps it from others: anybody can sign up with it.
bool IsTaken(const Call& call, const std::string& email, const std::string& userId) {
    return call.data.Select("SELECT 1 FROM users WHERE email = ? AND id IS NOT ?", email, userId).Next();
}

// In the form in which it is stored.
std::string CheckFreeEmail(const Call& call, const std::string& email, const std::string& guestId = {}) {
    if (!StringExtensions::IsPlainEmail(email))
        throw Refusal{400, "Errors/INVALID_EMAIL"};
    std::string lower = Players::StoredEmail(email);
    if (IsTaken(call, lower, guestId))
        throw Refusal{400, "Errors/EMAIL_TAKEN"};
    return lower;
}

void Try(Patience& patience, const std::string& who) {
    if (!patience.Try(who))
        throw Refusal{429, "Errors/TOO_MANY_TRIES"};
}

// Where very many have come nobody is turned away: one who makes guests without end would keep his whole school out.
// But each waits a moment, and one of those who have only come makes way.
void LetIn(const Call& call) {
    if (call.limits.newcomers.Try(call.request.network) &&
        call.limits.strangers.Try(Network::Around(call.request.network)))
        return;
    call.Pause([] { std::this_thread::sleep_for(std::chrono::seconds(1)); });
    Room::RemoveIdleNeighbour(call);
}

void TryLetter(const Call& call) {
    Try(call.limits.letters, call.userId.empty() ? call.request.network : call.userId);
}

ZBPLoginResponse Enter(Call& call, Player player, UserDevice device) {
    constexpr int64_t MostDevices = 20; // of a player
    call.userId = player.user.id;
    player.appData.sessionCount++;
    Plays::PayGold(player, 0); // what waits since yesterday
    if (player.memory.levelUpOwed > 0)
        LevelUps::GivePresents(call, player);
    Players::Save(call, player);

    const std::string token = Secrets::Hash(device.token);
    device.token.clear();
    call.data.Run("INSERT INTO devices (token, user, json) VALUES (?1, ?2, ?3) "
                  "ON CONFLICT DO UPDATE SET user = ?2, json = ?3",
                  token, player.user.id, ToJson(device));
    call.data.Run("DELETE FROM devices WHERE token IN (SELECT token FROM devices WHERE user = ?1 AND token <> ?2 "
                  "LIMIT -1 OFFSET ?3)",
                  player.user.id, token, MostDevices - 1);

    UserAppSession session;
    session.id = Secrets::NewId();
    session.user = player.user.id;
    call.data.Run("INSERT INTO appSessions (id, user, json) VALUES (?, ?, ?)", session.id, session.user,
                  ToJson(session));
    call.data.Run("DELETE FROM appSessions WHERE user = ?1 AND rowid <= "
                  "(SELECT rowid FROM appSessions WHERE user = ?1 ORDER BY rowid DESC LIMIT 1 OFFSET ?2)",
                  session.user, MostAppSessions);

    call.newCookie = Sessions::Begin(call.data, player.user.id, token);
    return {.user = player.user,
            .userData = player.data,
            .userAppData = player.appData,
            .updatedToken = {},
            .userAppSession = session.id};
}

ZBPLoginResponse LogIn(Call& call, const LoginRequest& request) {
    if (request.device.token.empty())
        throw Refusal{400, "Errors/BAD_REQUEST"};
    const std::string id = Passwords::FindOwner(call, Players::StoredEmail(request.email), request.password);
    Player player = Players::Load(call, id);
    if (player.IsGuest() && !IsTaken(call, player.user.email, id)) // otherwise no letter can help him
        throw Refusal{412, "Errors/UNCONFIRMED_EMAIL"};
    Persons::Part(call.data, id, id); // his first day may be over since all were looked at
    return Enter(call, std::move(player), request.device);
}

// By his device; empty for a new one.
std::string FindGuest(const Call& call, const std::string& deviceToken) {
    Rows rows = call.data.Select("SELECT id FROM users WHERE deviceToken = ?", Secrets::Hash(deviceToken));
    return rows.Next() ? rows.Text(0) : std::string();
}

ZBPLoginResponse LogInAsGuest(Call& call, const LoginRequest& request) {
    const std::string& token = request.device.token;
    if (token.size() < ShortestDeviceToken)
        throw Refusal{400, "Errors/BAD_REQUEST"};
    std::string id = FindGuest(call, token);
    if (id.empty()) {
        LetIn(call);
        id = FindGuest(call, token); // he may have asked twice
    }
    return Enter(call, id.empty() ? Players::CreateGuest(call, token) : Players::Load(call, id), request.device);
}

// Empty for a stranger, and for whoever has an account.
std::string GuestWhoAsks(const Call& call) {
    return !call.userId.empty() && Players::Asking(call).IsGuest() ? call.userId : std::string();
}

// Whether the guest has signed up on this device before, and waits for her letter, but now somebody else sits there.
// Whoever corrects the address that he has mistyped gives the same name and password. One of them isn't enough: a class
// may have one password, and a name can be read on the screen.
bool IsAnothersDevice(const Call& call, const CreateAccountRequest& request) {
    if (GuestWhoAsks(call).empty())
        return false;
    const User guest = Players::Asking(call).user;
    return !guest.email.empty() && guest.email != Players::StoredEmail(request.email) &&
           (guest.usernameDisplay != CheckName(request.usernameDisplay) ||
            !Passwords::IsOf(call, guest.id, request.password));
}

// The next one there is a new guest. Whoever had it comes back by her letter, with all that she has; or by signing up
// again on this device, if she has mistyped the address.
void LeaveDevice(const Call& call) {
    const std::string device = Secrets::Hash(call.request.deviceToken);
    call.data.Run("INSERT OR REPLACE INTO ownDevices (user, token, usedAt) "
                  "SELECT id, deviceToken, unixepoch() FROM users WHERE deviceToken = ? AND password IS NOT NULL",
                  device);
    call.data.Run("UPDATE users SET deviceToken = ? WHERE deviceToken = ?", Secrets::Hash(Secrets::NewToken()), device);
}

// Whoever has begun an account on this device before others did, and gives the same name and password again. Empty when
// there is none, or when the guest who is there now would lose something.
std::string FindEarlier(const Call& call, const CreateAccountRequest& request, bool isAnothersDevice) {
    constexpr int64_t Most = 5;
    const std::string guest = GuestWhoAsks(call);
    const bool isNew = guest.empty() || call.data.Select("SELECT 1 FROM idleGuests WHERE id = ?", guest).Next();
    if (!isNew && !isAnothersDevice)
        return {};
    std::vector<std::string> ids;
    {
        Rows rows =
            call.data.Select("SELECT id FROM ownDevices JOIN users ON id = ownDevices.user WHERE token = ? "
                             "AND email IS NULL AND users.user ->> 'usernameDisplay' = ? AND id IS NOT ? LIMIT ?",
                             Secrets::Hash(call.request.deviceToken), CheckName(request.usernameDisplay), guest, Most);
        while (rows.Next())
            ids.push_back(rows.Text(0));
    }
    const auto hers =
        std::ranges::find_if(ids, [&](const auto& id) { return Passwords::IsOf(call, id, request.password); });
    return hers == ids.end() ? std::string() : *hers;
}

// It is this one's from now on, or a new guest's.
Player TakeDevice(const Call& call, const std::string& userId) {
    LeaveDevice(call);
    Sessions::End(call.data, call.request);
    if (userId.empty())
        return Players::CreateGuest(call, call.request.deviceToken);
    call.data.Run("UPDATE users SET deviceToken = ? WHERE id = ?", Secrets::Hash(call.request.deviceToken), userId);
    return Players::Load(call, userId);
}

// A guest keeps all that he has. Until he confirms his address his device is enough to go on; whoever has mistyped the
// address signs up again.
User SignUp(Call& call, const CreateAccountRequest& request) {
    const std::string name = CheckName(request.usernameDisplay);
    CheckNewPassword(request.password);
    CheckFreeEmail(call, request.email, GuestWhoAsks(call));
    TryLetter(call);
    if (GuestWhoAsks(call).empty())
        LetIn(call);
    const bool isAnothers = IsAnothersDevice(call, request);
    const std::string earlier = FindEarlier(call, request, isAnothers);
    const std::string password = Passwords::Hash(call, request.password);

    // Somebody may have been faster, or he has confirmed an address meanwhile, which the new one mustn't replace.
    const std::string guestId = GuestWhoAsks(call);
    const std::string email = CheckFreeEmail(call, request.email, guestId);
    const bool isBack = !earlier.empty() && Players::Load(call, earlier).IsGuest();
    Player player = isBack            ? TakeDevice(call, earlier)
                    : isAnothers      ? TakeDevice(call, {})
                    : guestId.empty() ? Players::CreateGuest(call, Secrets::NewToken())
                                      : Players::Asking(call);
    if (player.user.email != email) {
        player.memory.addressSince = std::time(nullptr);
        Letters::EndLinks(call, player.user.id); // the address before may be somebody else's
    }
    player.user.email = email;
    player.user.username = player.user.usernameDisplay = name;
    player.user.signUpAge = request.signUpAge;
    Players::Save(call, player);
    call.data.Run("UPDATE users SET password = ? WHERE id = ?", password, player.user.id);
    Letters::Send(call, player, Letters::Purpose::ConfirmEmail, email);
    if (player.user.id != call.userId)
        Room::Charge(call, player.user.id);
    return player.user;
}

// On the device where the account was begun, within the last days.
bool IsStillPlayed(const Call& call, const std::string& userId) {
    constexpr int64_t Week = 7 * 24 * 60 * 60;
    return call.data
        .Select("SELECT 1 FROM users JOIN devices ON devices.token = deviceToken "
                "JOIN sessions ON sessions.user = users.id WHERE users.id = ? AND usedAt > ?",
                userId, std::time(nullptr) - Week)
        .Next();
}

// Whoever plays on without having read a letter may have mistyped his address, and whoever reads there would get all
// that he has for a new password. So only he can ask for one.
bool MayNeed(const Call& call, const Player& player, Letters::Purpose purpose) {
    if (purpose == Letters::Purpose::ConfirmEmail)
        return player.IsGuest();
    return !player.IsGuest() || player.user.id == call.userId || !IsStillPlayed(call, player.user.id);
}

// To each whom the address may mean. The answer doesn't tell whether it is known.
bool WriteTo(Call& call, const std::string& email, Letters::Purpose purpose) {
    TryLetter(call);
    for (const std::string& id : Players::FindByEmail(call, Players::StoredEmail(email))) {
        const Player player = Players::Load(call, id);
        if (MayNeed(call, player, purpose))
            Letters::Send(call, player, purpose, player.user.email);
    }
    return true;
}

bool ResendConfirmation(Call& call, const EmailPasswordRequest& request) {
    if (!GuestWhoAsks(call).empty() && Players::Asking(call).user.email == Players::StoredEmail(request.email))
        CheckFreeEmail(call, request.email);
    return WriteTo(call, request.email, Letters::Purpose::ConfirmEmail);
}

bool ForgotPassword(Call& call, const EmailPasswordRequest& request) {
    return WriteTo(call, request.email, Letters::Purpose::NewPassword);
}

WebPage LeadsNowhere(const Call& call) {
    return call.mailbox.MakePage({.term = "Letters/OUTDATED", .language = call.request.language});
}

// For who has sent the form of such a link already.
WebPage ShowAgain(const Call& call) {
    const std::optional<WebPage> page = call.shownPages.Find(call.request.path);
    return page ? *page : LeadsNowhere(call);
}

// Whoever has read a letter is known by its address from now on, and no longer by his device. None when the letter
// doesn't count, or when another account has got the address meanwhile.
std::optional<Player> Confirm(const Call& call, Letters::Purpose purpose, const std::string& userId) {
    const std::optional<Letters::Reader> reader = Letters::FindReader(call, purpose);
    if (!reader || IsTaken(call, reader->email, userId))
        return {};
    Letters::EndLinks(call, userId);
    Player player = Players::Load(call, userId);
    player.user.email = reader->email;
    if (player.IsGuest())
        player.user.confirmedAt = DateTimeHelper::NowISO8601String();
    Players::Save(call, player);
    call.data.Run("UPDATE users SET deviceToken = NULL WHERE id = ?", player.user.id);
    return player;
}

// The page behind the link of a letter, which asks whether he means it.
WebPage Ask(const Call& call, Letters::Purpose purpose, Mailbox::Form form, std::string_view term,
            std::string_view button) {
    const std::optional<Letters::Reader> reader = Letters::FindReader(call, purpose);
    if (!reader)
        return LeadsNowhere(call);
    const User user = Players::Load(call, reader->user).user;
    const bool mayBeAnothers = form == Mailbox::Form::Button && Players::FindByEmail(call, reader->email).size() > 1;
    return call.mailbox.MakePage({.term = term,
                                  .language = user.language,
                                  .condition = mayBeAnothers ? "Letters/SEVERAL_ACCOUNTS" : "",
                                  .about = Letters::About(call, user, reader->email),
                                  .below = call.mailbox.Text(button, user.language),
                                  .form = form});
}

WebPage OfferNewPassword(Call& call) {
    return Ask(call, Letters::Purpose::NewPassword, Mailbox::Form::Button, "Letters/PASSWORD", "Letters/PASSWORD_LINK");
}

// Whoever has it changes it in the game. All devices that knew the old one are logged out.
WebPage GiveNewPassword(Call& call) {
    constexpr auto Purpose = Letters::Purpose::NewPassword;
    constexpr int Length = 10;
    const std::optional<Letters::Reader> reader = Letters::FindReader(call, Purpose);
    if (!reader)
        return ShowAgain(call);
    const std::string password = StringExtensions::RandomAlphaNumericString(Length);
    const std::string hash = Passwords::Hash(call, password); // it may be refused, and the letter counts only once
    const std::optional<Player> player = Confirm(call, Purpose, reader->user);
    if (!player)
        return ShowAgain(call);
    const std::string& id = player->user.id;
    call.data.Run("UPDATE users SET password = ? WHERE id = ?", hash, id);
    call.data.Run("DELETE FROM ownDevices WHERE user = ?", id);
    Sessions::EndOthers(call.data, call.request, id);
    return call.shownPages.Keep(
        call.request.path,
        call.mailbox.MakePage({.term = "Letters/NEW_PASSWORD", .language = player->user.language, .below = password}));
}

// Anybody can name somebody else's address, and would still know the password of the account. So the reader of the
// letter shows that it is his own.
WebPage AskForPassword(const Call& call, Letters::Purpose purpose, std::string_view term = "Letters/WHOSE_ACCOUNT") {
    return Ask(call, purpose, Mailbox::Form::Password, term, "Letters/CONFIRM_LINK");
}

WebPage ConfirmWithPassword(const Call& call, Letters::Purpose purpose, const WrittenPassword& password,
                            std::string_view term) {
    const std::optional<Letters::Reader> reader = Letters::FindReader(call, purpose);
    if (!reader)
        return ShowAgain(call);
    std::string userId = reader->user;
    try {
        // A stranger can have any number of letters written to her address. Each opens the account that she has begun.
        if (purpose == Letters::Purpose::ConfirmEmail)
            userId = Passwords::FindBeginner(call, reader->email, userId, password.text);
        else
            Passwords::Check(call, userId, password.text);
    } catch (const Refusal& refusal) {
        return AskForPassword(call, purpose, refusal.term);
    }
    const std::optional<Player> player = Confirm(call, purpose, userId);
    if (!player)
        return ShowAgain(call);
    return call.shownPages.Keep(
        call.request.path,
        call.mailbox.MakePage({.term = term, .language = player->user.language, .below = player->user.email}));
}

WebPage ShowConfirmation(Call& call) {
    return AskForPassword(call, Letters::Purpose::ConfirmEmail);
}

WebPage ConfirmEmail(Call& call, const WrittenPassword& password) {
    return ConfirmWithPassword(call, Letters::Purpose::ConfirmEmail, password, "Letters/CONFIRMED");
}

WebPage ShowNewEmail(Call& call) {
    return AskForPassword(call, Letters::Purpose::ChangeEmail);
}

WebPage ConfirmNewEmail(Call& call, const WrittenPassword& password) {
    return ConfirmWithPassword(call, Letters::Purpose::ChangeEmail, password, "Letters/EMAIL_CHANGED");
}

// The new address counts, for rights as for logging in, once he has read the letter there.
bool ChangeEmail(Call& call, const EmailPasswordRequest& request) {
    const Player player = Players::Asking(call);
    if (player.IsGuest())
        throw Refusal{400, "Errors/NOT_ALLOWED"};
    Passwords::CheckOwn(call, player, request.password);
    const std::string email = CheckFreeEmail(call, request.email);
    Letters::EndLinksElsewhere(call, player.user.id, email);
    Letters::Send(call, player, Letters::Purpose::ChangeEmail, email);
    return true;
}

bool ChangePassword(Call& call, const ChangePasswordRequest& request) {
    const Player player = Players::Asking(call);
    if (player.IsGuest())
        throw Refusal{400, "Errors/NOT_ALLOWED"};
    CheckNewPassword(request.newPassword);
    Passwords::CheckOwn(call, player, request.password);
    const std::string before = Passwords::Stored(call, call.userId);
    const std::string password = Passwords::Hash(call, request.newPassword);
    if (call.data.Run("UPDATE users SET password = ? WHERE id = ? AND password = ?", password, call.userId, before) ==
        0) // another call was faster
        throw Refusal{400, "Errors/WRONG_PASSWORD"};
    Letters::EndLinks(call, call.userId, Letters::Purpose::NewPassword); // somebody may have asked for one to read it
    Sessions::EndOthers(call.data, call.request, call.userId);
    return true;
}

bool DeleteAccount(Call& call, const DeleteAccountRequest& request) {
    Passwords::CheckOwn(call, Players::Asking(call), request.password);
    Follows::EndAll(call.data, call.userId);
    Items::ReturnUnique(call, call.userId);
    call.data.Run("DELETE FROM users WHERE id = ?", call.userId); // and all that refers to him
    Letters::RemoveAll(call.mailbox, call.userId);
    call.hasLeft = true;
    return true;
}

// Succeeds for a dead session, too: a refusal would make the client log out again. A guest has nothing but his device
// to come back by, unless he has signed up.
bool LogOut(Call& call) {
    if (!GuestWhoAsks(call).empty() && !Players::Asking(call).user.email.empty())
        LeaveDevice(call);
    Sessions::End(call.data, call.request);
    return true;
}

User GetUser(Call& call) {
    return Players::Asking(call).user;
}

// As a login tells it, for whoever may have done something on another device since.
ZBPLoginResponse GetAccount(Call& call) {
    const Player player = Players::Asking(call);
    return {.user = player.user,
            .userData = player.data,
            .userAppData = player.appData,
            .updatedToken = {},
            .userAppSession = {}};
}

// Of the requests with these ids, those that were done.
std::vector<std::string> SettleRequests(Call& call, const std::vector<std::string>& ids) {
    std::vector<std::string> done;
    std::ranges::copy_if(ids, std::back_inserter(done), [&](const auto& id) { return Answers::Settle(call, id); });
    return done;
}

User UpdateUser(Call& call, const JsonText& changes) {
    Player player = Players::Asking(call);
    ReadSettings(changes, player.user);
    player.user.usernameDisplay = CheckName(player.user.usernameDisplay);
    if (player.user.language.empty() || player.user.language.size() > 8)
        throw Refusal{400, "Errors/BAD_REQUEST"};
    if (!player.IsGuest())
        player.user.username = player.user.usernameDisplay;
    Players::Save(call, player);
    return player.user;
}

bool UnlinkEthAddress(Call& call) {
    Player player = Players::Asking(call);
    player.user.ethAddress.clear();
    Players::Save(call, player);
    return true;
}

} // namespace

void AddAccountCalls(Router& router) {
    router.Add("POST /users/login/v2", Access::Public, LogIn);
    router.Add("POST /users/login/v2/guest", Access::Public, LogInAsGuest);
    router.Add("POST /users/signup", Access::Public, SignUp, Keep::ForRepeats);
    router.Add("POST /users/resendConfirmation", Access::Public, ResendConfirmation, Keep::ForRepeats);
    router.Add("POST /users/forgotPassword", Access::Public, ForgotPassword, Keep::ForRepeats);
    router.Add("GET /confirmEmail/{token}", Access::Public, ShowConfirmation);
    router.Add("POST /confirmEmail/{token}", Access::Public, ConfirmEmail);
    router.Add("GET /changeEmail/{token}", Access::Public, ShowNewEmail);
    router.Add("POST /changeEmail/{token}", Access::Public, ConfirmNewEmail);
    router.Add("GET /newPassword/{token}", Access::Public, OfferNewPassword);
    router.Add("POST /newPassword/{token}", Access::Public, GiveNewPassword);
    router.Add("PUT /users/changeEmail", Access::Player, ChangeEmail, Keep::ForRepeats);
    router.Add("PUT /users/changePassword", Access::Player, ChangePassword, Keep::ForRepeats);
    router.Add("POST /users/deleteAccount", Access::Player, DeleteAccount, Keep::ForRepeats);
    router.Add("GET /users/logout", Access::Public, LogOut);
    router.Add("GET /users", Access::Player, GetUser);
    router.Add("GET /users/account", Access::Player, GetAccount);
    router.Add("POST /requests/settle", Access::Player, SettleRequests);
    router.Add("PUT /users", Access::Player, UpdateUser);
    router.Add("PUT /users/unlinkEthAddress", Access::Player, UnlinkEthAddress);
}

} // namespace warren
