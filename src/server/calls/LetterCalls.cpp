#include "backend/records/Login.h"
#include "core/DateTimeExtensions.h"
#include "core/StringExtensions.h"
#include "server/Accounts.h"
#include "server/Letters.h"
#include "server/Passwords.h"
#include "server/Players.h"
#include "server/Router.h"
#include "server/Secrets.h"
#include "server/Sessions.h"
#include "server/ShownPages.h"
#include "server/calls/Calls.h"

#include <optional>
#include <vector>

namespace warren {

namespace {

// To any of those who have begun an account with it: the letter proves only the address, and its reader's password
// tells which account is his. The answer doesn't tell whether the address is known.
bool ResendConfirmation(Call& call, const EmailPasswordRequest& request) {
    const std::string email = Players::StoredEmail(request.email);
    Rows begun =
        call.data.Select("SELECT id FROM users INDEXED BY begunPasswords WHERE email IS NULL AND user ->> 'email' = ? "
                         "ORDER BY id IS NOT ? LIMIT 1",
                         email, call.userId);
    const std::string id = begun.Next() ? begun.Text(0) : std::string();
    if (id.empty())
        return true;
    if (id == call.userId)
        Accounts::CheckIsFree(call, email);
    if (Players::FindOwner(call, email).empty())
        Letters::Send(call, Players::Load(call, id), Letters::Purpose::ConfirmEmail, email);
    return true;
}

// For every account with the address, whether it was confirmed or not. The response doesn't tell whether there is one.
bool ForgotPassword(Call& call, const EmailPasswordRequest& request) {
    const std::string email = Players::StoredEmail(request.email);
    std::vector<std::string> ids;
    {
        Rows accounts = call.data.Select("SELECT id FROM users WHERE email = ?1 UNION ALL "
                                         "SELECT id FROM users INDEXED BY begunPasswords "
                                         "WHERE email IS NULL AND user ->> 'email' = ?1",
                                         email);
        while (accounts.Next())
            ids.push_back(accounts.Text(0));
    }
    if (ids.empty() && !StringExtensions::IsPlainEmail(email))
        throw Refusal{400, "Errors/INVALID_EMAIL"};
    for (const std::string& id : ids)
        Letters::Send(call, Players::Load(call, id), Letters::Purpose::NewPassword, email);
    return true;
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
// for it.
void Confirm(const Call& call, const std::string& userId, const std::string& email, const std::string& password) {
    Letters::RemoveAll(call, userId);
    Player player = Players::Load(call, userId);
    player.user.email = email;
    if (player.IsGuest())
        player.user.confirmedAt = DateTimeHelper::NowISO8601String();
    Players::Save(call, player);
    call.data.Run("UPDATE users SET deviceToken = NULL, password = ? WHERE id = ?", password, userId);
}

// The page behind the link of a letter, which asks whether he means it.
WebPage Ask(const Call& call, Letters::Purpose purpose, Mailbox::Form form, std::string_view term,
            std::string_view button) {
    const std::optional<Letters::Reader> reader = Letters::FindReader(call, purpose);
    if (!reader)
        return LeadsNowhere(call);
    const Player player = Players::Load(call, reader->user);
    return call.mailbox.MakePage({.term = term,
                                  .language = player.user.language,
                                  .about = Letters::About(call, player, reader->email),
                                  .below = call.mailbox.Text(button, player.user.language),
                                  .form = form});
}

WebPage OfferNewPassword(Call& call) {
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
    constexpr auto Purpose = Letters::Purpose::NewPassword;
    const std::optional<Letters::Reader> asked = Letters::FindReader(call, Purpose);
    if (!asked)
        return ShowAgain(call);
    const std::string password = ReadablePassword();
    const std::string hash = Passwords::Hash(call, password, asked->email); // it may be refused
    const std::optional<Letters::Reader> reader = Letters::FindReader(call, Purpose);
    if (!reader) // the letter counts only once
        return ShowAgain(call);
    const std::string& id = reader->user;
    Letters::RemoveAll(call, id);
    call.data.Run("UPDATE users SET password = ?, deviceToken = iif(deviceToken IS NULL, NULL, ?) WHERE id = ?", hash,
                  Secrets::Hash(Secrets::NewToken()), id);
    Sessions::EndOthers(call.data, call.request, id);
    const WebPage page = call.mailbox.MakePage(
        {.term = "Letters/NEW_PASSWORD", .language = Players::Load(call, id).user.language, .below = password});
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
    const std::string& email = reader->email;
    std::string userId = reader->user;
    std::string hash;
    try {
        // A stranger can have any number of letters written to her address. Each opens the account that she has begun.
        if (purpose == Letters::Purpose::ConfirmEmail) {
            userId = Passwords::FindOwner(call, email, password.text);
            hash = Passwords::Stored(call, userId);
        } else {
            hash = Accounts::HashNewPassword(call, password.text, email);
            Passwords::CheckOwn(call, Players::Load(call, userId), password.text);
            Accounts::CheckIsOnlyHis(call, email, hash, userId);
        }
    } catch (const Refusal& refusal) {
        return AskForPassword(call, purpose, refusal.term);
    }
    if (!Letters::FindReader(call, purpose)) // another account has got the address meanwhile
        return ShowAgain(call);
    Confirm(call, userId, email, hash);
    return call.shownPages.Keep(
        NameOfForm(call),
        call.mailbox.MakePage({.term = term, .language = Players::Load(call, userId).user.language, .below = email}));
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
