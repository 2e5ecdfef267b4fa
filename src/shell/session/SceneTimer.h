#pragma once

#include "engine/Component.h"
#include "engine/Task.h"

#include <string>

namespace warren {

class RemoteUserAppSessionManager;
class SceneTransitioner;
struct User;

// Notes how long the player is in each scene, for the session that the backend keeps.
class SceneTimer final : public Component {
public:
    void ListenTo(const SceneTransitioner& transitioner, RemoteUserAppSessionManager& sessions);

    // With all that has happened so far: before a logout, which waits for it, and when the player turns to something
    // else.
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
