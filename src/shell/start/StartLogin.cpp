#include "shell/start/StartLogin.h"

#include "backend/Credential.h"
#include "backend/accounts/RemoteUserManager.h"
#include "backend/records/User.h"
#include "shell/App.h"
#include "shell/Toast.h"
#include "shell/loading/SceneTransitioner.h"
#include "shell/menu/PulloutMenuScene.h"
#include "shell/menu/ZBPageData.h"

namespace warren {

namespace {

// In the first scene that he sees, and not over a page that he has opened himself.
Routine AskToLogIn(SceneTransitioner& transitioner) {
    const auto findMenu = [&transitioner] {
        return transitioner.IsTransitionScreenLoaded() ? nullptr : transitioner.GetScene().Find<PulloutMenuScene>();
    };
    while (!findMenu() || findMenu()->IsPulloutMenuDisplayed())
        co_await NextFrame();
    findMenu()->DisplayPulloutMenu(ZBPageData::LoginPageData());
}

} // namespace

// Whoever changed his password elsewhere plays on as a guest, and finds the way back to his account in the menu.
Task<RequestResult<ZBPLoginResponse>> LogInAtStart(App& app) {
    const Ref<RemoteUserManager> users = &app.Client<RemoteUserManager>();
    const std::optional<Credential> stored = Credential::CachedCredential();
    const bool hasAccount = stored && !stored->password.empty();
    auto result = co_await users->AutoLogin();
    if (users && hasAccount && result.failure && result.failure->IsRefusal())
        result = co_await users->LoginAsGuest(users.Get());
    if (!users || !result.success)
        co_return result;
    // The backend still has the account of whoever only hasn't confirmed his address.
    if (hasAccount && User::Current().email.empty())
        Toast::DisplayError("Account/CHANGED_ELSEWHERE");
    if (stored && stored->isLost) {
        Toast::DisplayError("Account/LOGIN_DAMAGED", {}, Toast::TimeToRead);
        if (!stored->email.empty())
            app.Transitioner().StartRoutine(AskToLogIn(app.Transitioner()));
    }
    co_return result;
}

} // namespace warren
