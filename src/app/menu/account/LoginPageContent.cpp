/*
 * Logs a player in with an e-mail address and password, or as a guest. Both ways go through LogIn,
 * which asks about unsaved work, sends the request and raises OnLoginComplete on success. That
 * event is static, so listeners are reached even if the page is gone by then. An unconfirmed
 * address leads to the confirmation page, and the links for a forgotten password or a new account
 * take the typed address along.
 */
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
#include "shell/loading/SceneTransitioner.h"
#include "shell/menu/PulloutMenuScene.h"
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
    const std::optional<Credential>& known = Credential::CachedCredential();
    // True for a player who is logged in without an e-mail address.
    const bool isSomebodyElse = User::IsLoggedIn() && User::Current().email.empty();
    const bool isInVain = isSomebodyElse && known && (known->isRefused || known->isLost);
    // Offers the guest login in two cases: nobody is logged in and no address is known, or the
    // player has no address and the stored credential was refused or lost.
    guest.Owner().SetActive(isInVain || (!User::IsLoggedIn() && Credential::KnownEmail().empty()));
    guest.onClick.AddForever([this] {
        (void)LogIn([&app = AppOf(*this)] {
            // Runs only when LogIn calls send, so a player who chooses not to leave keeps the
            // credential.
            Credential::DeleteCredential(); // otherwise the next start would try the old login again
            return app.Client<RemoteUserManager>().LoginAsGuest(nullptr);
        });
    });
    if (known) {
        _emailInput->SetText(known->email);
        // A refused password is left out, so the player has to type it anew.
        _passwordInput->SetText(known->isRefused ? std::string() : known->password);
    }
}

ValidationError LoginPageContent::GetValidationError() {
    if (auto error = AccountChecks::CheckEmail(*_emailInput))
        return error;
    return AccountChecks::CheckPassword(*_passwordInput);
}

// Copies the texts and captures the app instead of the page, so that the request can be sent even
// if the page has been destroyed. Submit doesn't wait for the result.
Routine LoginPageContent::Submit() {
    (void)LogIn([&app = AppOf(*this), email = _emailInput->Text(), password = _passwordInput->Text()] {
        return app.Client<RemoteUserManager>().Login(email, password, nullptr);
    });
    co_return;
}

// Unsaved work belongs to the current player, so asks about it before the login. The question can close the menu and
// destroy this page; the login continues nevertheless.
Task<bool> LoginPageContent::LogIn(std::function<Task<Answer>()> send) {
    // Fetched before the first wait, because afterwards only self can tell whether the page still
    // exists. For the same reason send is taken by value: it lives as long as this task.
    App& app = AppOf(*this);
    const Ref<LoginPageContent> self = this;
    // Declared outside the block, so that it lives until the login has ended.
    SceneTransitioner::Leave leave;
    if (!PulloutMenuScene::StaysAfterLogin(GetScene())) {
        leave = co_await app.Transitioner().AskToLeave();
        if (!leave)
            co_return false;
    }
    ActivityView::Guard busy = app.DisplayActivityView();
    const Answer response = co_await send();
    busy.End();
    if (response.success) {
        if (self)
            self->_passwordInput->SetText("");
        // Raised without checking self, because the login counts even when the page is gone.
        OnLoginComplete().Raise(response.success->responseObject);
    } else if (self && response.failure) {
        self->HandleFailure(*response.failure);
    }
    // False if the player chose to stay or the login failed.
    co_return response.success.has_value();
}

void LoginPageContent::HandleFailure(const RequestFailureInfo& failure) {
    constexpr int UnconfirmedEmail = 412;
    // Comes first, so that the menu is open when the next page is loaded or the field selected.
    GetScene().Find<PulloutMenuScene>()->DisplayPulloutMenu();
    if (failure.Says(UnconfirmedEmail))
        return DisplayConfirmEmail();
    Toast::DisplayFailure(failure);
    _passwordInput->Focus();
}

void LoginPageContent::DisplayConfirmEmail() {
    // The password goes along because sending the e-mail again requires it.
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
