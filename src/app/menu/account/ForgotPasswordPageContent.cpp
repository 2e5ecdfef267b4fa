/*
 * Requests an e-mail for resetting the password, using one submit button for two steps. The first
 * press sends the request, and on success sets _passwordResetSent, locks the address and relabels
 * the button. The second press opens the login page with the same address.
 */
#include "app/menu/account/ForgotPasswordPageContent.h"

#include "app/menu/PulloutMenuExtensions.h"
#include "app/menu/account/AccountChecks.h"
#include "app/menu/account/EmailLocation.h"
#include "app/menu/account/LoginPageContent.h"
#include "backend/accounts/RemoteUserManager.h"
#include "shell/App.h"
#include "shell/Toast.h"
#include "shell/menu/ZBPageData.h"
#include "ui/Child.h"
#include "ui/Label.h"
#include "ui/panels/ActivityView.h"
#include "ui/pullout/PulloutMenu.h"
#include "ui/pullout/PulloutPage.h"

namespace warren {

void ForgotPasswordPageContent::OnCreate() {
    AccountForm::OnCreate();
    _emailInput = &Field("email");
}

void ForgotPasswordPageContent::OnStart() {
    GetPulloutPage()->DisplayBackButton(*ZBPageData::LoginPageData());
    AccountForm::OnStart();
}

ValidationError ForgotPasswordPageContent::GetValidationError() {
    // After the request the address is locked and has already passed the check, so the second
    // press needs none.
    return _passwordResetSent ? ValidationError() : AccountChecks::CheckEmail(*_emailInput);
}

Routine ForgotPasswordPageContent::Submit() {
    if (_passwordResetSent) {
        // Copied before the login page takes this page's place.
        const std::string email = _emailInput->Text();
        if (auto* page =
                PulloutMenuExtensions::LoadPage<LoginPageContent>(*GetPulloutMenu(), ZBPageData::LoginPageData()))
            page->SetEmail(email);
        co_return;
    }
    ActivityView::Guard busy = ActivityView::Display(GetPulloutMenu()->Owner());
    const auto result = co_await AppOf(*this).Client<RemoteUserManager>().ResetPassword(_emailInput->Text(), this);
    busy.End();
    if (!result.success) {
        Toast::DisplayFailure(*result.failure);
        _emailInput->Focus();
        co_return;
    }
    // Set only on success, so after a failure the next press sends the request again.
    _passwordResetSent = true;
    _emailInput->SetInteractable(false);
    Child<Label>(*this, "submit/text").SetTerm("DONE");
    EmailLocation::Show(*this);
    Toast::DisplaySuccess("Account/LETTER_IF_KNOWN"); // doesn't tell whether an account has this address
}

} // namespace warren
