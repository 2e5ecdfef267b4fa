/*
 * Changes the password after checking the old one and both entries of the new one. Submit sends
 * the old and the new password, returns to the account page on success and then reports whether
 * the new login could be kept on this device. On failure the form stays open.
 */
#include "app/menu/account/ChangePasswordPageContent.h"

#include "app/menu/account/AccountChecks.h"
#include "backend/Credential.h"
#include "backend/accounts/RemoteUserManager.h"
#include "backend/records/Login.h"
#include "shell/App.h"
#include "shell/Toast.h"
#include "shell/menu/ZBPageData.h"
#include "ui/pullout/PulloutMenu.h"

namespace warren {

void ChangePasswordPageContent::OnCreate() {
    AccountForm::OnCreate();
    _passwordInput = &Field("password");
    _newPasswordInput = &Field("new_password");
    _newPasswordConfirmInput = &Field("new_password_again");
}

ValidationError ChangePasswordPageContent::GetValidationError() {
    if (auto error = AccountChecks::CheckPassword(*_passwordInput))
        return error;
    // Comes last, so a problem with the old password is reported first.
    return AccountChecks::CheckNewPassword(*_newPasswordInput, *_newPasswordConfirmInput);
}

Routine ChangePasswordPageContent::Submit() {
    ActivityView::Guard busy = AppOf(*this).DisplayActivityView();
    const ChangePasswordRequest request{_passwordInput->Text(), _newPasswordInput->Text()};
    const auto result = co_await AppOf(*this).Client<RemoteUserManager>().ChangePassword(request, this);
    busy.End();
    if (result.success) {
        // Loaded whether or not the credential was kept, because the backend has already changed
        // the password by then.
        GetPulloutMenu()->LoadPageData(ZBPageData::AccountPageData());
        if (Credential::IsKept())
            Toast::DisplaySuccess("Settings/PASSWORD_UPDATED");
        else
            Toast::DisplayError("Errors/NOT_KEPT"); // the password wasn't stored, so the next start asks for it
    } else if (result.failure) {
        Toast::DisplayFailure(*result.failure);
    }
}

} // namespace warren
