/*
 * Lets the player edit the username, starting from the current one. Submit sends a changed copy of
 * the user, and on success takes over the names from the response. The page stays open either way,
 * and a toast tells the result.
 */
#include "app/menu/account/ChangeUsernamePageContent.h"

#include "app/menu/account/AccountChecks.h"
#include "backend/accounts/RemoteUserManager.h"
#include "backend/records/User.h"
#include "shell/App.h"
#include "shell/Toast.h"

namespace warren {

void ChangeUsernamePageContent::OnCreate() {
    AccountForm::OnCreate();
    _usernameInput = &Field("username");
    _usernameInput->SetText(User::Current().usernameDisplay);
}

ValidationError ChangeUsernamePageContent::GetValidationError() {
    return AccountChecks::CheckUsername(*_usernameInput);
}

// Changes the name in the game only once the backend has accepted it.
Routine ChangeUsernamePageContent::Submit() {
    ActivityView::Guard busy = AppOf(*this).DisplayActivityView();
    // A copy, so that a refused name leaves the current user as it was.
    User changed = User::Current();
    changed.usernameDisplay = _usernameInput->Text();
    const auto result =
        co_await AppOf(*this).Client<RemoteUserManager>().UpdateUser(changed, {"usernameDisplay"}, this);
    busy.End();
    if (result.success) {
        // Both names come from the response and not from the text field, so they match what the
        // backend has stored.
        User::Current().usernameDisplay = result.success->responseObject.usernameDisplay;
        User::Current().username = result.success->responseObject.username;
        Toast::DisplaySuccess("Settings/USERNAME_UPDATED");
    } else if (result.failure) {
        Toast::DisplayFailure(*result.failure);
    }
}

} // namespace warren
