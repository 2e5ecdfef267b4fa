#include "app/lobbies/PortalKingdomComponent.h"

#include "shell/App.h"
#include "shell/LevelWays.h"
#include "shell/Toast.h"

namespace warren {

void PortalKingdomComponent::OnPlayerEntered() {
    StartRoutine(PlayKingdomLobby());
}

// The rabbit is out of sight in the portal, and comes back when there is no way.
Routine PortalKingdomComponent::PlayKingdomLobby() {
    const auto result = co_await AppOf(*this).Ways().PlayKingdomLobby();
    if (result.success)
        co_return;
    if (result.failure)
        Toast::DisplayFailure(*result.failure);
    Reject();
}

} // namespace warren
