/*
 * Adds up frame times for the scene that is active and books them to the current session under the
 * scene's name. Update does the counting, and Record moves the sum into the session when the scene
 * changes or the statistics are sent. ListenTo has to come before the first Update, which uses the
 * transitioner without a check.
 */
#include "shell/session/SceneTimer.h"

#include "backend/accounts/RemoteUserManager.h"
#include "backend/accounts/UserRecordManagers.h"
#include "backend/records/User.h"
#include "core/Logger.h"
#include "engine/Scene.h"
#include "shell/App.h"
#include "shell/Program.h"
#include "shell/loading/SceneName.h"
#include "shell/loading/SceneTransitioner.h"

#include <cmath>
#include <utility>

namespace warren {

void SceneTimer::ListenTo(const SceneTransitioner& transitioner, RemoteUserAppSessionManager& sessions) {
    _transitioner = &transitioner;
    _sessions = &sessions;
    // The handler refers to this component, so OnDestroy has to clear it.
    RemoteUserManager::OnWillLogout() = [this](const User&) { return SendRemoteUpdateIfNeeded(); };
}

void SceneTimer::OnDestroy() {
    RemoteUserManager::OnWillLogout() = {};
}

// Measures the time in the current scene. The splash scene isn't counted.
void SceneTimer::Update() {
    const std::string& scene = _transitioner->SceneName();
    const std::string_view played = scene == SceneName::Splash ? std::string_view() : scene;
    if (played != _activeSceneName) {
        // Has to run before the name changes, because it books the time to the old name.
        Record();
        _activeSceneName = played;
    }
    const bool isPlayerThere = !AppOf(*this).GetProgram().IsPaused();
    if (isPlayerThere && UserAppSession::Current() && !_activeSceneName.empty())
        _activeSceneTime += GetScene().clock.delta;
}

void SceneTimer::Record() {
    std::optional<UserAppSession>& session = UserAppSession::Current();
    // Adds whole seconds and starts again from 0, so recording in the middle of a scene counts
    // nothing twice. For example, 12.6 and later 7.2 seconds give 13 + 7 = 20.
    if (session && !_activeSceneName.empty())
        session->timeBySceneName[_activeSceneName] +=
            static_cast<int32_t>(std::nearbyint(std::exchange(_activeSceneTime, 0.)));
}

Task<bool> SceneTimer::SendRemoteUpdateIfNeeded() {
    if (!IsEnabled())
        co_return false;
    Record();
    std::optional<UserAppSession>& session = UserAppSession::Current();
    // A session that belongs to another user isn't sent under the present login.
    if (!session || !User::IsLoggedIn() || session->user != User::Current().id)
        co_return false;
    LogInfo(*this, "Updating UserAppSession for user " + session->user + "...");
    const auto result = co_await _sessions->UpdateUserAppSession(*session);
    co_return result.success.has_value();
}

} // namespace warren
