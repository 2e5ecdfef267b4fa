#include "backend/records/Login.h"
#include "core/DateTimeExtensions.h"
#include "core/StringExtensions.h"
#include "server/Accounts.h"
#include "server/BegunAddresses.h"
#include "server/Letters.h"
#include "server/Passwords.h"
#include "server/Players.h"
#include "server/Router.h"
#include "server/Secrets.h"
#include "server/Sessions.h"
#include "server/ShownPages.h"
#include "server/calls/Calls.h"

#include <ctime>
#include <optional>
#include <utility>
#include <vector>

namespace warren {

namespace {

// By somebody who may only have holidays, or logs out each time.
bool IsStillPlayed(const Call& call, const std::string& userId) {
    constexpr int64_t LongHoliday = int64_t{90} * 24 * 60 * 60;
    return call.data
        .Select("SELECT 1 FROM sessions WHERE user = ?1 AND usedAt > ?2 "
                "UNION ALL SELECT 1 FROM ownDevices WHERE user = ?1 AND usedAt > ?2",
                userId, std::time(nullptr) - LongHoliday)
        .Next();
}

bool HasCorrected(const Player& player, const std::string& email) {
    return player.IsGuest() && player.user.email != email;
}

// Whoever plays on without having read a letter may have mistyped his address, and whoever reads there would get all
// that he has for a new password. So only he can ask for one, where he has played, until he has got one by a letter.
bool MayNeed(const Call& call, const Player& player, Letters::Purpose purpose, const std::string& email) {
    if (purpose == Letters::Purpose::ConfirmEmail)
        return player.IsGuest() && !Accounts::IsTaken(call, email, player.user.id);
    const bool readsThere = player.memory.readsAt == email && !HasCorrected(player, email);
    return !player.IsGuest() || readsThere || Passwords::IsHisDevice(call, player.user.id) ||
           !IsStillPlayed(call, player.user.id);
}

// At an address that he has corrected since, somebody may read who uses his computer, too, and may find his game open.
std::string WhereHeReads(const Player& player, Letters::Purpose purpose, const std::string& email) {
    return purpose == Letters::Purpose::NewPassword && HasCorrected(player, email) ? player.user.email : email;
}

// To each whom the address may mean: also of a family in which one has confirmed it, or has his game open where another
// one has forgotten his password. But a stranger who has begun accounts with it would bury the owner's letter under
// others that look alike. The answer doesn't tell whether it is known.
bool WriteTo(Call& call, const std::string& email, Letters::Purpose purpose) {
    const std::string stored = Players::StoredEmail(email);
    std::vector<std::string> ids = Players::FindBegun(call, stored);
    if (purpose == Letters::Purpose::ConfirmEmail && !ids.empty() && ids.front() == call.userId)
        ids.resize(1); // he asks for his own
    if (std::string owner = Players::FindOwner(call, stored); !owner.empty()) {
        if (!Passwords::IsKnownHere(call, owner))
            ids.clear();
        ids.push_back(std::move(owner));
    }
    if (ids.empty() && !StringExtensions::IsPlainEmail(stored))
        throw Refusal{400, "Errors/INVALID_EMAIL"};
    for (const std::string& id : ids) {
        const Player player = Players::Load(call, id);
        if (MayNeed(call, player, purpose, stored))
            Letters::Send(call, player, purpose, WhereHeReads(player, purpose, stored));
    }
    return true;
}

bool ResendConfirmation(Call& call, const EmailPasswordRequest& request) {
    const std::string email = Players::StoredEmail(request.email);
    if (!Accounts::GuestWhoAsks(call).empty() && BegunAddresses::Has(call, Players::Asking(call).user, email))
        Accounts::CheckIsFree(call, email);
    return WriteTo(call, request.email, Letters::Purpose::ConfirmEmail);
}

bool ForgotPassword(Call& call, const EmailPasswordRequest& request) {
    return WriteTo(call, request.email, Letters::Purpose::NewPassword);
}

WebPage LeadsNowhere(const Call& call) {
    return call.mailbox.MakePage({.term = "Letters/OUTDATED", .language = call.request.language});
}

std::string NameOfForm(const Call& call) {
    const auto form = call.request.query.find("form");
    return call.request.path + " " + (form == call.request.query.end() ? "" : form->second);
}

// For who has sent the same form already. To anybody else a link that was used leads nowhere.
WebPage ShowAgain(const Call& call) {
    const std::optional<WebPage> page = call.shownPages.Find(NameOfForm(call));
    return page ? *page : LeadsNowhere(call);
}

// Whoever has read a letter is known by its address from now on, and no longer by his device; his password is hashed
// for it. None when the letter doesn't count, or when another account has got the address meanwhile.
std::optional<Player> Confirm(const Call& call, Letters::Purpose purpose, const std::string& userId,
                              const std::string& password) {
    const std::optional<Letters::Reader> reader = Letters::FindReader(call, purpose);
    if (!reader || Accounts::IsTaken(call, reader->email, userId))
        return {};
    Letters::EndLinks(call, userId);
    Player player = Players::Load(call, userId);
    BegunAddresses::Settle(call, player, reader->email);
    if (player.IsGuest())
        player.user.confirmedAt = DateTimeHelper::NowISO8601String();
    Players::Save(call, player);
    call.data.Run("UPDATE users SET deviceToken = NULL, password = ? WHERE id = ?", password, player.user.id);
    return player;
}

// None when the letter doesn't count, or when the account is played again, by whoever may have mistyped his address.
std::optional<Letters::Reader> FindForgetful(const Call& call) {
    constexpr auto Purpose = Letters::Purpose::NewPassword;
    std::optional<Letters::Reader> reader = Letters::FindReader(call, Purpose);
    if (!reader || reader->isOwn)
        return reader;
    const Player player = Players::Load(call, reader->user);
    if (!MayNeed(call, player, Purpose, reader->email) || HasCorrected(player, reader->email))
        reader.reset();
    return reader;
}

// The page behind the link of a letter, which asks whether he means it.
WebPage Ask(const Call& call, Letters::Purpose purpose, Mailbox::Form form, std::string_view term,
            std::string_view button) {
    const std::optional<Letters::Reader> reader = Letters::FindReader(call, purpose);
    if (!reader)
        return LeadsNowhere(call);
    const Player player = Players::Load(call, reader->user);
    const bool mayBeAnothers = form == Mailbox::Form::Button && Players::FindOwner(call, reader->email).empty() &&
                               Players::FindBegun(call, reader->email).size() > 1;
    return call.mailbox.MakePage({.term = term,
                                  .language = player.user.language,
                                  .condition = mayBeAnothers ? "Letters/SEVERAL_ACCOUNTS" : "",
                                  .about = Letters::About(call, player, reader->email),
                                  .below = call.mailbox.Text(button, player.user.language),
                                  .form = form});
}

WebPage OfferNewPassword(Call& call) {
    if (!FindForgetful(call))
        return LeadsNowhere(call);
    return Ask(call, Letters::Purpose::NewPassword, Mailbox::Form::Button, "Letters/PASSWORD", "Letters/PASSWORD_LINK");
}

// It is read from one screen or a sheet of paper, and typed in at another.
std::string ReadablePassword() {
    constexpr int Length = 10;
    std::string password = StringExtensions::RandomAlphaNumericString(10 * Length);
    std::erase_if(password,
                  [](char letter) { return std::string_view("0O1Il").find(letter) != std::string_view::npos; });
    password.resize(Length);
    return password;
}

// Whoever has it changes it in the game. All devices that knew the old one are logged out.
WebPage GiveNewPassword(Call& call) {
    const std::optional<Letters::Reader> asked = FindForgetful(call);
    if (!asked)
        return ShowAgain(call);
    const std::string password = ReadablePassword();
    const std::string hash = Passwords::Hash(call, password, asked->email); // it may be refused
    const BegunAddresses::HashByAddress forEarlier = BegunAddresses::Stretch(call, asked->user, password);
    const std::optional<Letters::Reader> reader = FindForgetful(call);
    if (!reader) // the letter counts only once
        return ShowAgain(call);
    const std::string& id = reader->user;
    Letters::EndLinks(call, id, Letters::Purpose::NewPassword);
    Player player = Players::Load(call, id);
    if (player.IsGuest()) { // of several addresses this is one where he reads
        BegunAddresses::Change(call, player, reader->email);
        BegunAddresses::SetPasswords(call, id, forEarlier);
        player.memory.readsAt = reader->email;
        Players::Save(call, player);
    }
    call.data.Run("UPDATE users SET password = ?, deviceToken = iif(deviceToken IS NULL, NULL, ?) WHERE id = ?", hash,
                  Secrets::Hash(Secrets::NewToken()), id);
    call.data.Run("DELETE FROM ownDevices WHERE user = ?", id);
    Passwords::ForgiveTriesHere(call, reader->email);
    Sessions::EndOthers(call.data, call.request, id);
    const WebPage page =
        call.mailbox.MakePage({.term = "Letters/NEW_PASSWORD", .language = player.user.language, .below = password});
    return call.shownPages.Keep(NameOfForm(call), page);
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
    std::string hash;
    try {
        hash = Passwords::Hash(call, password.text, reader->email);
        // A stranger can have any number of letters written to her address. Each opens the account that she has begun.
        if (purpose == Letters::Purpose::ConfirmEmail)
            userId = Passwords::FindBeginner(call, reader->email, userId, password.text, hash);
        else
            Passwords::Check(call, userId, password.text);
    } catch (const Refusal& refusal) {
        return AskForPassword(call, purpose, refusal.term);
    }
    const std::optional<Player> player = Confirm(call, purpose, userId, hash);
    if (!player)
        return ShowAgain(call);
    return call.shownPages.Keep(
        NameOfForm(call),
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

} // namespace

void AddLetterCalls(Router& router) {
    router.Add("POST /users/resendConfirmation", Access::Public, ResendConfirmation, Keep::ForRepeats);
    router.Add("POST /users/forgotPassword", Access::Public, ForgotPassword, Keep::ForRepeats);
    router.Add("GET /confirmEmail/{token}", Access::Public, ShowConfirmation);
    router.Add("POST /confirmEmail/{token}", Access::Public, ConfirmEmail);
    router.Add("GET /changeEmail/{token}", Access::Public, ShowNewEmail);
    router.Add("POST /changeEmail/{token}", Access::Public, ConfirmNewEmail);
    router.Add("GET /newPassword/{token}", Access::Public, OfferNewPassword);
    router.Add("POST /newPassword/{token}", Access::Public, GiveNewPassword);
}

} // namespace warren
