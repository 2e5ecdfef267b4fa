#pragma once

#include "engine/Component.h"
#include "shell/modals/SystemModals.h"

namespace warren {

// Starts the game, up to the first level: checks the disk, waits for the backend, loads general data, logs the player
// in, and continues where the player was last, or follows a link. Meanwhile the player sees the loading screen, or what
// is wrong.
class SplashScene final : public Component {
public:
    void OnStart() override;

private:
    using Outcome = std::optional<BlockingError>;

    Routine Run();
    Task<Outcome> CheckDiskSpace();
    Task<Outcome> CheckDataFolder();
    Task<Outcome> AwaitBackend();
    Task<bool> UpdateRemoteBundles();
    Task<Outcome> AwaitArt();
    Task<Outcome> GetReferenceData();
    Task<Outcome> Login();
    void ReportRecoveredData();
    Routine FollowDeepLink();
    Task<Outcome> Resume();

    std::optional<Task<bool>> _art; // the first download, which starts early
    bool _isOffline = false;        // the lobby is being opened without a backend
};

} // namespace warren
