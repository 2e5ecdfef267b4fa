/*
 * Sends a new e-mail address together with the password, then shows a second page that tells the
 * player how to confirm the address. The form's checks run before Submit. On success Submit
 * replaces the form with the confirmation page through Display, which puts the new address into
 * the instructions. On failure the form stays, with its texts, for another try.
 */
#include "app/menu/account/ChangeEmailPageContent.h"

#include "app/menu/PulloutMenuExtensions.h"
#include "app/menu/account/AccountChecks.h"
#include "app/menu/account/EmailLocation.h"
#include "backend/accounts/RemoteUserManager.h"
#include "backend/records/Login.h"
#include "backend/records/User.h"
#include "core/StringExtensions.h"
#include "shell/App.h"
#include "shell/Toast.h"
#include "shell/menu/ZBPageData.h"
#include "ui/Button.h"
#include "ui/Child.h"
#include "ui/Label.h"
#include "ui/pullout/PulloutMenu.h"
#include "ui/pullout/PulloutPage.h"

namespace warren {

void ChangeEmailPageContent::OnCreate() {
    AccountForm::OnCreate();
    _emailInput = &Field("email");
    _passwordInput = &Field("password");
    Child<Label>(*_emailInput, "placeholder").SetText(User::Current().email);
}

ValidationError ChangeEmailPageContent::GetValidationError() {
    if (auto error = AccountChecks::CheckNewEmail(*_emailInput))
        return error;
    // Ignores case, so an address that differs from the current one only in capitals is refused as
    // unchanged.
    if (StringExtensions::ToLower(_emailInput->Text()) == StringExtensions::ToLower(User::Current().email))
        return {"Errors/DIFFERENT_EMAIL", _emailInput};
    return AccountChecks::CheckPassword(*_passwordInput);
}

Routine ChangeEmailPageContent::Submit() {
    ActivityView::Guard busy = AppOf(*this).DisplayActivityView();
    // Copied before the wait, so that the confirmation page names the address that was sent.
    const EmailPasswordRequest request{_emailInput->Text(), _passwordInput->Text()};
    const auto result = co_await AppOf(*this).Client<RemoteUserManager>().ChangeEmail(request, this);
    busy.End();
    // User::Current().email isn't written here, as the new address still has to be confirmed.
    if (result.success)
        ConfirmEmailChangePageContent::Display(*GetPulloutMenu(), request.email);
    else if (result.failure)
        Toast::DisplayFailure(*result.failure);
}

void ConfirmEmailChangePageContent::Display(PulloutMenu& menu, const std::string& email) {
    if (auto* page = PulloutMenuExtensions::LoadPage<ConfirmEmailChangePageContent>(
            menu, ZBPageData::ConfirmEmailChangePageData()))
        Child<Label>(*page, "instructions").SetParam("EMAIL", email);
}

void ConfirmEmailChangePageContent::OnCreate() {
    PulloutPageContent::OnCreate();
    EmailLocation::Show(*this);
    Child<Button>(*this, "done").onClick.AddForever([this] { OnBackPressed(); });
}

void ConfirmEmailChangePageContent::OnStart() {
    PulloutPageContent::OnStart();
    // Back leads to the account page and not to the form that has just been sent.
    GetPulloutPage()->DisplayBackButton(*ZBPageData::AccountPageData());
}

} // namespace warren
