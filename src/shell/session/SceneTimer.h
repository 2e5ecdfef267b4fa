#pragma once

#include "engine/Component.h"
#include "engine/Task.h"

#include <string>

namespace warren {

class RemoteUserAppSessionManager;
class SceneTransitioner;
struct User;

// Measures how long the player stays in each scene, for the session statistics of the backend.
class SceneTimer final : public Component {
public:
    void ListenTo(const SceneTransitioner& transitioner, RemoteUserAppSessionManager& sessions);

    // Sends everything recorded so far. Called when the player quits or switches to another window, and before a
    // logout, which waits for it.
    Task<bool> SendRemoteUpdateIfNeeded();

    void Update() override;
    void OnDestroy() override;

private:
    void Record();

    const SceneTransitioner* _transitioner = nullptr;
    RemoteUserAppSessionManager* _sessions = nullptr;
    std::string _activeSceneName;
    double _activeSceneTime = 0;
};

} // namespace warren
