#include "backend/records/Login.h"
#include "core/StringExtensions.h"
#include "server/Accounts.h"
#include "server/Letters.h"
#include "server/Passwords.h"
#include "server/Players.h"
#include "server/Router.h"
#include "server/ShownPages.h"
#include "server/Translations.h"
#include "server/WebPage.h"
#include "server/calls/Calls.h"

#include <optional>
#include <vector>

namespace warren {

namespace {

// To every account with the address. The response doesn't tell whether there is one.
void SendToAccounts(Call& call, const std::string& sentEmail, Letters::Purpose purpose) {
    const std::string email = Players::StoredEmail(sentEmail);
    const std::vector<std::string> ids = Accounts::WithEmail(call, email);
    if (ids.empty() && !StringExtensions::IsPlainEmail(email))
        throw Refusal{400, "Errors/INVALID_EMAIL"};
    for (const std::string& id : ids)
        Letters::Send(call, Players::Load(call, id), purpose, email);
}

bool ResendConfirmation(Call& call, const EmailPasswordRequest& request) {
    SendToAccounts(call, request.email, Letters::Purpose::ConfirmEmail);
    return true;
}

bool ForgotPassword(Call& call, const EmailPasswordRequest& request) {
    SendToAccounts(call, request.email, Letters::Purpose::NewPassword);
    return true;
}

WebPage LeadsNowhere(const Call& call) {
    return MakePage(call.translations, {.term = "Letters/OUTDATED", .language = call.request.language});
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

// The page behind the link of a letter, which asks whether he means it.
WebPage Ask(const Call& call, Letters::Purpose purpose, WebPageContent::Form form, std::string_view term,
            std::string_view button) {
    const std::optional<Letters::Reader> reader = Letters::FindReader(call, purpose);
    if (!reader)
        return LeadsNowhere(call);
    const Player player = Players::Load(call, reader->user);
    return MakePage(call.translations, {.term = term,
                                        .language = player.user.language,
                                        .about = Letters::About(call, player, reader->email),
                                        .below = call.translations.Text(button, player.user.language),
                                        .form = form});
}

WebPage OfferNewPassword(Call& call) {
    return Ask(call, Letters::Purpose::NewPassword, WebPageContent::Form::Button, "Letters/PASSWORD",
               "Letters/PASSWORD_LINK");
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

// The player changes it in the game. It also gives the account to the owner of the mailbox, whoever has opened it.
WebPage GiveNewPassword(Call& call) {
    constexpr auto Purpose = Letters::Purpose::NewPassword;
    if (!Letters::FindReader(call, Purpose))
        return ShowAgain(call);
    const std::string password = ReadablePassword();
    const std::string hash = Passwords::Hash(call, password);
    const std::optional<Letters::Reader> reader = Letters::FindReader(call, Purpose);
    if (!reader) // the link counts only once
        return ShowAgain(call);
    Passwords::Replace(call, reader->user, hash);
    Accounts::ProveEmail(call, reader->user, reader->email);
    const WebPage page = MakePage(call.translations, {.term = "Letters/NEW_PASSWORD",
                                                      .language = Players::Load(call, reader->user).user.language,
                                                      .below = password});
    return call.shownPages.Keep(NameOfForm(call), page);
}

// Anybody can name somebody else's address. So the reader of the e-mail shows that the account is his own.
WebPage AskForPassword(const Call& call, Letters::Purpose purpose, std::string_view term = "Letters/WHOSE_ACCOUNT") {
    return Ask(call, purpose, WebPageContent::Form::Password, term, "Letters/CONFIRM_LINK");
}

WebPage ConfirmWithPassword(const Call& call, Letters::Purpose purpose, const EnteredPassword& password,
                            std::string_view term) {
    const std::optional<Letters::Reader> reader = Letters::FindReader(call, purpose);
    if (!reader)
        return ShowAgain(call);
    const auto& [id, email] = *reader;
    try {
        const Player player = Players::Load(call, id);
        Passwords::Check(call, player, password.text);
        if (email != player.user.email)
            Accounts::CheckIsFree(call, email);
    } catch (const Refusal& refusal) {
        return AskForPassword(call, purpose, refusal.term);
    }
    if (!Letters::FindReader(call, purpose)) // the link has ended while the password was checked
        return ShowAgain(call);
    Letters::RemoveAll(call, id);
    Accounts::ProveEmail(call, id, email);
    return call.shownPages.Keep(
        NameOfForm(call),
        MakePage(call.translations, {.term = term, .language = Players::Load(call, id).user.language, .below = email}));
}

WebPage ShowConfirmation(Call& call) {
    return AskForPassword(call, Letters::Purpose::ConfirmEmail);
}

WebPage ConfirmEmail(Call& call, const EnteredPassword& password) {
    return ConfirmWithPassword(call, Letters::Purpose::ConfirmEmail, password, "Letters/CONFIRMED");
}

WebPage ShowNewEmail(Call& call) {
    return AskForPassword(call, Letters::Purpose::ChangeEmail);
}

WebPage ConfirmNewEmail(Call& call, const EnteredPassword& password) {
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
