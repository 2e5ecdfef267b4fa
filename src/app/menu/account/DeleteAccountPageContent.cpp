/*
 * Deletes the player's account once the password has been entered. The cancel button goes back
 * without sending anything. DeleteAccount returns a failure or nothing, so only a failure is
 * reported here.
 */
#include "app/menu/account/DeleteAccountPageContent.h"

#include "app/menu/account/AccountChecks.h"
#include "backend/accounts/RemoteUserManager.h"
#include "backend/records/Login.h"
#include "shell/App.h"
#include "shell/Toast.h"
#include "ui/Button.h"
#include "ui/Child.h"

namespace warren {

void DeleteAccountPageContent::OnCreate() {
    AccountForm::OnCreate();
    _passwordInput = &Field("password");
    Child<Button>(*this, "cancel").onClick.AddForever([this] { OnBackPressed(); });
}

ValidationError DeleteAccountPageContent::GetValidationError() {
    return AccountChecks::CheckPassword(*_passwordInput);
}

// Deletes the account. The game restarts afterwards.
Routine DeleteAccountPageContent::Submit() {
    // Not ended by hand as in the other forms, so it is held until the routine is over.
    const ActivityView::Guard busy = AppOf(*this).DisplayActivityView();
    if (const auto failure = co_await AppOf(*this).Client<RemoteUserManager>().DeleteAccount({_passwordInput->Text()}))
        Toast::DisplayFailure(*failure);
}

} // namespace warren
