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

// Whose login the backend doesn't know plays as a guest, and is led to where he can log in. It may have been changed on
// another device, or the backend may have other data for once: the next start tries it again.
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
        co_return result; // himself, though he may not have confirmed his address yet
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
