/*
 * Waits with a new player for the confirmation of the e-mail address, and offers to send the
 * e-mail again or to go on to the login. Display loads the page and hands it the address and
 * password, which the page keeps for both buttons. Open it through Display: without Configure, the
 * request to send again would be empty.
 */
#include "app/menu/account/ConfirmEmailPageContent.h"

#include "app/menu/PulloutMenuExtensions.h"
#include "app/menu/account/EmailLocation.h"
#include "app/menu/account/LoginPageContent.h"
#include "backend/accounts/RemoteUserManager.h"
#include "shell/App.h"
#include "shell/Toast.h"
#include "shell/menu/ZBPageData.h"
#include "ui/Button.h"
#include "ui/Child.h"
#include "ui/Label.h"
#include "ui/panels/ActivityView.h"

namespace warren {

void ConfirmEmailPageContent::Display(PulloutMenu& menu, const EmailPasswordRequest& request) {
    if (auto* page = PulloutMenuExtensions::LoadPage<ConfirmEmailPageContent>(menu, ZBPageData::ConfirmEmailPageData()))
        page->Configure(request);
}

void ConfirmEmailPageContent::OnCreate() {
    PulloutPageContent::OnCreate();
    _resendEmailButton = &Child<Button>(*this, "resend");
    _resendEmailButton->onClick.AddForever([this] { StartRoutine(ResendEmailButtonClicked()); });
    Child<Button>(*this, "login").onClick.AddForever([this] { LoadLoginPage(); });
    EmailLocation::Show(*this);
}

void ConfirmEmailPageContent::Configure(const EmailPasswordRequest& request) {
    _emailPasswordRequest = request;
    Child<Label>(*this, "instructions").SetParam("EMAIL", request.email);
}

Routine ConfirmEmailPageContent::ResendEmailButtonClicked() {
    ActivityView::Guard busy = ActivityView::Display(GetPulloutMenu()->Owner());
    const auto result =
        co_await AppOf(*this).Client<RemoteUserManager>().ResendConfirmation(_emailPasswordRequest, this);
    busy.End();
    // After a failure the password and the button stay as they are, so the player can try again.
    if (!result.success) {
        Toast::DisplayFailure(*result.failure);
        co_return;
    }
    // No longer needed, because the button is disabled in the next step. The two belong together:
    // if the button were enabled again, it would send an empty password. The address is kept for
    // LoadLoginPage.
    _emailPasswordRequest.password.clear();
    _resendEmailButton->SetInteractable(false);
    Toast::DisplaySuccess("EMAIL_SUCCESS");
}

// Fills in the e-mail address. The player must type the password again.
void ConfirmEmailPageContent::LoadLoginPage() {
    if (auto* page = PulloutMenuExtensions::LoadPage<LoginPageContent>(*GetPulloutMenu(), ZBPageData::LoginPageData()))
        page->SetEmail(_emailPasswordRequest.email);
}

} // namespace warren
