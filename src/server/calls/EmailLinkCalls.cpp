#include "backend/records/Login.h"
#include "core/StringExtensions.h"
#include "server/Accounts.h"
#include "server/EmailLinks.h"
#include "server/FormResultCache.h"
#include "server/Passwords.h"
#include "server/Players.h"
#include "server/Router.h"
#include "server/Translations.h"
#include "server/WebPage.h"
#include "server/calls/Calls.h"

#include <optional>
#include <vector>

namespace warren {

namespace {

// Sends an e-mail to each account with this address. The response doesn't reveal whether there is such an account.
void SendToAccounts(Call& call, const std::string& sentEmail, EmailLinks::Purpose purpose) {
    const std::string email = Players::StoredEmail(sentEmail);
    const std::vector<std::string> ids = Accounts::WithEmail(call, email);
    if (ids.empty() && !StringExtensions::IsPlainEmail(email))
        throw Refusal{400, "Errors/INVALID_EMAIL"};
    for (const std::string& id : ids)
        EmailLinks::Send(call, Players::Load(call, id), purpose, email);
}

bool ResendConfirmation(Call& call, const EmailPasswordRequest& request) {
    SendToAccounts(call, request.email, EmailLinks::Purpose::ConfirmEmail);
    return true;
}

bool ForgotPassword(Call& call, const EmailPasswordRequest& request) {
    SendToAccounts(call, request.email, EmailLinks::Purpose::NewPassword);
    return true;
}

WebPage LeadsNowhere(const Call& call) {
    return MakePage(call.translations, {.term = "Letters/OUTDATED", .language = call.request.language});
}

std::string NameOfForm(const Call& call) {
    const auto form = call.request.query.find("form");
    return call.request.path + " " + (form == call.request.query.end() ? "" : form->second);
}

// Shows the result again if the same form was sent twice. Other requests with a used link get an error page.
WebPage ShowAgain(const Call& call) {
    const std::optional<WebPage> page = call.formResults.Find(NameOfForm(call));
    return page ? *page : LeadsNowhere(call);
}

// Shows the page to which the link of an e-mail leads. The page asks the reader for confirmation.
WebPage Ask(const Call& call, EmailLinks::Purpose purpose, WebPageContent::Form form, std::string_view term,
            std::string_view button) {
    const std::optional<EmailLinks::Reader> reader = EmailLinks::FindReader(call, purpose);
    if (!reader)
        return LeadsNowhere(call);
    const Player player = Players::Load(call, reader->user);
    return MakePage(call.translations, {.term = term,
                                        .language = player.user.language,
                                        .about = EmailLinks::About(call, player, reader->email),
                                        .below = call.translations.Text(button, player.user.language),
                                        .form = form});
}

WebPage OfferNewPassword(Call& call) {
    return Ask(call, EmailLinks::Purpose::NewPassword, WebPageContent::Form::Button, "Letters/PASSWORD",
               "Letters/PASSWORD_LINK");
}

// Creates a password without similar characters such as 0 and O, because players may copy it by hand.
std::string ReadablePassword() {
    constexpr int Length = 10;
    std::string password = StringExtensions::RandomAlphaNumericString(10 * Length);
    std::erase_if(password, [](char c) { return std::string_view("0O1Il").find(c) != std::string_view::npos; });
    password.resize(Length);
    return password;
}

// Replaces the password, and shows the new one, which the player can change in the game. This also confirms the e-mail
// address.
WebPage GiveNewPassword(Call& call) {
    constexpr auto Purpose = EmailLinks::Purpose::NewPassword;
    if (!EmailLinks::FindReader(call, Purpose))
        return ShowAgain(call);
    const std::string password = ReadablePassword();
    const std::string hash = Passwords::Hash(call, password);
    const std::optional<EmailLinks::Reader> reader = EmailLinks::FindReader(call, Purpose);
    if (!reader) // another request may have used the link in the meantime
        return ShowAgain(call);
    Passwords::Replace(call, reader->user, hash);
    Accounts::ProveEmail(call, reader->user, reader->email);
    const WebPage page = MakePage(call.translations, {.term = "Letters/NEW_PASSWORD",
                                                      .language = Players::Load(call, reader->user).user.language,
                                                      .below = password});
    return call.formResults.Keep(NameOfForm(call), page);
}

// Asks for the account's password, because anyone can sign up with another person's address. The password proves that
// the reader of the e-mail owns the account.
WebPage AskForPassword(const Call& call, EmailLinks::Purpose purpose, std::string_view term = "Letters/WHOSE_ACCOUNT") {
    return Ask(call, purpose, WebPageContent::Form::Password, term, "Letters/CONFIRM_LINK");
}

WebPage ConfirmWithPassword(const Call& call, EmailLinks::Purpose purpose, const EnteredPassword& password,
                            std::string_view term) {
    const std::optional<EmailLinks::Reader> reader = EmailLinks::FindReader(call, purpose);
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
    if (!EmailLinks::FindReader(call, purpose)) // another request may have used the link in the meantime
        return ShowAgain(call);
    EmailLinks::RemoveAll(call, id);
    Accounts::ProveEmail(call, id, email);
    return call.formResults.Keep(
        NameOfForm(call),
        MakePage(call.translations, {.term = term, .language = Players::Load(call, id).user.language, .below = email}));
}

WebPage ShowConfirmation(Call& call) {
    return AskForPassword(call, EmailLinks::Purpose::ConfirmEmail);
}

WebPage ConfirmEmail(Call& call, const EnteredPassword& password) {
    return ConfirmWithPassword(call, EmailLinks::Purpose::ConfirmEmail, password, "Letters/CONFIRMED");
}

WebPage ShowNewEmail(Call& call) {
    return AskForPassword(call, EmailLinks::Purpose::ChangeEmail);
}

WebPage ConfirmNewEmail(Call& call, const EnteredPassword& password) {
    return ConfirmWithPassword(call, EmailLinks::Purpose::ChangeEmail, password, "Letters/EMAIL_CHANGED");
}

} // namespace

void AddEmailLinkCalls(Router& router) {
    router.Add("POST /users/resendConfirmation", Access::Public, ResendConfirmation, Keep::ForRetries);
    router.Add("POST /users/forgotPassword", Access::Public, ForgotPassword, Keep::ForRetries);
    router.Add("GET /confirmEmail/{token}", Access::Public, ShowConfirmation);
    router.Add("POST /confirmEmail/{token}", Access::Public, ConfirmEmail);
    router.Add("GET /changeEmail/{token}", Access::Public, ShowNewEmail);
    router.Add("POST /changeEmail/{token}", Access::Public, ConfirmNewEmail);
    router.Add("GET /newPassword/{token}", Access::Public, OfferNewPassword);
    router.Add("POST /newPassword/{token}", Access::Public, GiveNewPassword);
}

} // namespace warren
