#include "app/lobbies/PortalKingdomComponent.h"

#include "app/lobbies/LobbyScene.h"
#include "backend/kingdom/KingdomContext.h"
#include "shell/App.h"
#include "shell/LevelNavigator.h"
#include "shell/Toast.h"

namespace warren {

// Out of a realm in which all is won.
bool PortalKingdomComponent::LeadsOn() const {
    const KingdomContext& context = KingdomContext::Instance();
    const std::string realmId = context.GetRealmIdForLevelId(Lobby().LevelId());
    return !realmId.empty() && realmId != CommunityRealmId &&
           context.GetFirstIncompleteLevelPackIdInRealm(realmId).empty();
}

void PortalKingdomComponent::OnPlayerEntered() {
    StartRoutine(PlayKingdomLobby());
}

// The rabbit is out of sight in the portal, and comes back when there is no way.
Routine PortalKingdomComponent::PlayKingdomLobby() {
    const auto result = co_await AppOf(*this).Navigator().PlayKingdomLobby();
    if (result.success)
        co_return;
    if (result.failure)
        Toast::DisplayFailure(*result.failure);
    Reject();
}

} // namespace warren
