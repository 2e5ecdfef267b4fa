#include "app/lobbies/PortalKingdomComponent.h"

#include "app/lobbies/LobbyScene.h"
#include "backend/kingdom/KingdomContext.h"
#include "shell/App.h"
#include "shell/LevelNavigator.h"
#include "shell/Toast.h"

namespace warren {

// Whether the player has completed the realm of this lobby. The way to the next realm leads through the kingdom's
// lobby.
bool PortalKingdomComponent::LeadsOn() const {
    const KingdomContext& context = KingdomContext::Instance();
    const std::string realmId = context.GetRealmIdForLevelId(Lobby().LevelId());
    return !realmId.empty() && realmId != CommunityRealmId &&
           context.GetFirstIncompleteLevelPackIdInRealm(realmId).empty();
}

void PortalKingdomComponent::OnPlayerEntered() {
    StartRoutine(PlayKingdomLobby());
}

// Opens the kingdom's lobby. If that fails, the rabbit, which is hidden in the portal, steps out again.
Routine PortalKingdomComponent::PlayKingdomLobby() {
    const auto result = co_await AppOf(*this).Navigator().PlayKingdomLobby();
    if (result.success)
        co_return;
    if (result.failure)
        Toast::DisplayFailure(*result.failure);
    Reject();
}

} // namespace warren
