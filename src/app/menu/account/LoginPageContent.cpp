#include "app/menu/account/LoginPageContent.h"

#include "app/menu/PulloutMenuExtensions.h"
#include "app/menu/account/AccountChecks.h"
#include "app/menu/account/ConfirmEmailPageContent.h"
#include "app/menu/account/CreateAccountPageContent.h"
#include "app/menu/account/ForgotPasswordPageContent.h"
#include "backend/Credential.h"
#include "backend/accounts/RemoteUserManager.h"
#include "backend/records/User.h"
#include "engine/PerGame.h"
#include "shell/App.h"
#include "shell/Toast.h"
#include "shell/menu/ZBPageData.h"
#include "ui/Button.h"
#include "ui/Child.h"
#include "ui/GraphicButton.h"

namespace warren {

Event<const ZBPLoginResponse&>& LoginPageContent::OnLoginComplete() {
    static PerGame<Event<const ZBPLoginResponse&>> event;
    return *event;
}

void LoginPageContent::OnCreate() {
    AccountForm::OnCreate();
    _emailInput = &Field("email");
    _passwordInput = &Field("password");
    Child<GraphicButton>(*this, "forgot_password").onClick.AddForever([this] { OnForgotPasswordClick(); });
    Child<Button>(*this, "create_account").onClick.AddForever([this] { OnCreateAccountLinkClick(); });
    auto& guest = Child<Button>(*this, "guest");
    guest.Owner().SetActive(!User::IsLoggedIn());
    guest.onClick.AddForever([this] { StartRoutine(LoginAsGuest()); });
    if (const std::optional<Credential>& known = Credential::CachedCredential()) {
        _emailInput->SetText(known->email);
        _passwordInput->SetText(known->password);
    }
}

ValidationError LoginPageContent::GetValidationError() {
    if (auto error = AccountChecks::CheckEmail(*_emailInput))
        return error;
    return AccountChecks::CheckPassword(*_passwordInput);
}

Routine LoginPageContent::Submit() {
    constexpr int UnconfirmedEmail = 412;
    ActivityView::Guard busy = AppOf(*this).DisplayActivityView();
    const auto result =
        co_await AppOf(*this).Client<RemoteUserManager>().Login(_emailInput->Text(), _passwordInput->Text(), this);
    busy.End();
    if (result.success) {
        _passwordInput->SetText("");
        OnLoginComplete().Raise(result.success->responseObject);
    } else if (result.failure && result.failure->statusCode == UnconfirmedEmail) {
        DisplayConfirmEmail();
    } else if (result.failure) {
        Toast::DisplayFailure(*result.failure);
        _passwordInput->Focus();
    }
}

Routine LoginPageContent::LoginAsGuest() {
    ActivityView::Guard busy = AppOf(*this).DisplayActivityView();
    const auto result = co_await AppOf(*this).Client<RemoteUserManager>().LoginAsGuest(this);
    busy.End();
    if (result.success)
        OnLoginComplete().Raise(result.success->responseObject);
    else if (result.failure)
        Toast::DisplayFailure(*result.failure);
}

void LoginPageContent::DisplayConfirmEmail() {
    ConfirmEmailPageContent::Display(*GetPulloutMenu(), {_emailInput->Text(), _passwordInput->Text()});
}

void LoginPageContent::OnForgotPasswordClick() {
    const std::string email = _emailInput->Text();
    if (auto* page = PulloutMenuExtensions::LoadPage<ForgotPasswordPageContent>(*GetPulloutMenu(),
                                                                                ZBPageData::ForgotPasswordPageData()))
        page->SetEmail(email);
}

void LoginPageContent::OnCreateAccountLinkClick() {
    const std::string email = _emailInput->Text();
    if (auto* page = PulloutMenuExtensions::LoadPage<CreateAccountPageContent>(*GetPulloutMenu(),
                                                                               ZBPageData::CreateAccountPageData()))
        page->SetEmail(email);
}

} // namespace warren
