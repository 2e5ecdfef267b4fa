#pragma once

#include "engine/Component.h"
#include "shell/modals/SystemModals.h"

namespace warren {

// From the start of the program to the first level: looks whether it can go on, learns what everybody has to know, logs
// the player in and goes to where he was, or where a link wants him. The player sees the loading screen, and what is
// wrong when something is.
class SplashScene final : public Component {
public:
    void OnStart() override;

private:
    using Outcome = std::optional<BlockingError>;

    Routine Run();
    Task<Outcome> FindRoom();
    Task<Outcome> FindFolder();
    Task<Outcome> AwaitBackend();
    Task<bool> UpdateRemoteBundles();
    Task<Outcome> AwaitArt();
    Task<Outcome> GetReferenceData();
    Task<Outcome> Login();
    void TellOfDamage();
    Routine FollowDeepLink();
    Task<Outcome> Resume();

    std::optional<Task<bool>> _art; // the first attempt
    bool _isOffline = false;        // the player is on his way to the lobby
};

} // namespace warren
