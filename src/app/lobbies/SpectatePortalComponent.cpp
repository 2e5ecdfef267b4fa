/*
 * Waits for the navigator to open the spectating scene, then records a play event, or sends the
 * player back out if that failed.
 */
#include "app/lobbies/SpectatePortalComponent.h"

#include "backend/records/UserAppSession.h"
#include "shell/App.h"
#include "shell/LevelNavigator.h"

namespace warren {

Routine SpectatePortalComponent::Spectate() {
    const auto result = co_await AppOf(*this).Navigator().Spectate();
    if (result.success)
        UserAppSession::AddPlayEvent("ENTERED_SPECTATE_PORTAL");
    else
        Reject();
}

} // namespace warren
