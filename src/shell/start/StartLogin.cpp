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

// Opens the login page in the first scene that the player sees, but not while the player uses the menu.
Routine AskToLogIn(SceneTransitioner& transitioner) {
    const auto findMenu = [&transitioner] {
        return transitioner.IsTransitionScreenLoaded() ? nullptr : transitioner.GetScene().Find<PulloutMenuScene>();
    };
    while (!findMenu() || findMenu()->IsPulloutMenuDisplayed())
        co_await NextFrame();
    findMenu()->DisplayPulloutMenu(ZBPageData::LoginPageData());
}

} // namespace

// If the backend refuses the stored login, the player continues as a guest and gets the login page. The next start
// tries the stored login again, because the refusal may be temporary.
Task<RequestResult<ZBPLoginResponse>> LogInAtStart(App& app) {
    const Ref<RemoteUserManager> users = &app.Client<RemoteUserManager>();
    const std::optional<Credential> stored = Credential::CachedCredential();
    const bool hasAccount = stored && !stored->password.empty();
    auto result = co_await users->AutoLogin();
    std::optional<RequestFailureInfo> refusal;
    if (users && hasAccount && result.failure && result.failure->IsRefusal()) {
        refusal = std::move(result.failure);
        result = co_await users->LoginAsGuest(users.Get());
    }
    if (!users || !result.success)
        co_return result;
    if (!User::Current().email.empty())
        co_return result; // the player is logged in, even if the e-mail address isn't confirmed yet
    const bool isLost = stored && stored->isLost;
    if (refusal)
        Toast::DisplayErrorText(refusal->error->message, Toast::TimeToRead);
    if (isLost)
        Toast::DisplayError("Account/LOGIN_DAMAGED", {}, Toast::TimeToRead);
    if (refusal || (isLost && !stored->email.empty()))
        app.Transitioner().StartRoutine(AskToLogIn(app.Transitioner()));
    co_return result;
}

} // namespace warren
