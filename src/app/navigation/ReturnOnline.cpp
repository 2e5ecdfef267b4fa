#include "app/navigation/ReturnOnline.h"

#include "backend/kingdom/ZBPRemoteReferenceDataManager.h"
#include "backend/records/User.h"
#include "engine/Duration.h"
#include "shell/App.h"
#include "shell/Toast.h"
#include "shell/loading/SceneName.h"
#include "shell/loading/SceneTransitioner.h"
#include "shell/menu/PulloutMenuScene.h"
#include "shell/start/StartLogin.h"

#include <optional>
#include <string>
#include <utility>

namespace warren {

namespace {

struct Attempt {
    bool isOnline = false;
    std::string player = {}; // id of the player who was logged in while the menu was open
    std::optional<RequestFailureInfo> failure = {};
};

Task<Attempt> TryBackend(App& app, Ref<PulloutMenuScene> lobby) {
    const auto response = co_await app.Client<ZBPRemoteReferenceDataManager>().GetReferenceData(nullptr);
    if (!response.success)
        co_return Attempt{.failure = response.failure};
    Toast::Dismiss();
    if (User::IsLoggedIn() || !lobby || !lobby->IsPulloutMenuDisplayed())
        co_return Attempt{.isOnline = true};
    const auto login = co_await LogInAtStart(app);
    if (!login.success)
        co_return Attempt{.failure = login.failure};
    co_return Attempt{.isOnline = true, .player = login.success->responseObject.user.id};
}

// Tells the player the cause, unless it is the same as last time.
void TellCause(const RequestFailureInfo& failure, std::string_view& told) {
    const std::string_view cause = Toast::CauseOf(failure);
    if (std::exchange(told, cause) == cause)
        return;
    Toast::Dismiss();
    Toast::DisplayError(std::string(cause), {}, Toast::TimeToRead);
}

} // namespace

Routine ReturnOnline(App& app) {
    constexpr RealSeconds TimeBetweenAttempts = 5;
    SceneTransitioner& transitioner = app.Transitioner();
    while (transitioner.IsTransitioning())
        co_await NextFrame();
    const Ref<PulloutMenuScene> lobby = transitioner.GetScene().Find<PulloutMenuScene>();
    // The last error that the player has seen. The lobby has already shown that the backend can't be reached.
    std::string_view told = "Errors/NO_INTERNET";
    Attempt attempt;
    while (!attempt.isOnline) {
        co_await TimeBetweenAttempts;
        attempt = co_await TryBackend(app, lobby);
        if (attempt.failure)
            TellCause(*attempt.failure, told);
    }
    while (lobby && lobby->IsPulloutMenuDisplayed())
        co_await NextFrame();
    const bool hasGoneOn = !lobby || transitioner.IsTransitioning() || User::Current().id != attempt.player;
    if (!hasGoneOn)
        transitioner.ReplaceScene(std::string(SceneName::Splash));
}

} // namespace warren
