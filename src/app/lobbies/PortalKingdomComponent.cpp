#include "app/lobbies/PortalKingdomComponent.h"

#include "app/lobbies/LobbyScene.h"
#include "backend/kingdom/KingdomContext.h"
#include "shell/App.h"
#include "shell/LevelNavigator.h"
#include "shell/Toast.h"

namespace warren {

// True once the player has completed this realm, and can only go on in another.
bool PortalKingdomComponent::LeadsOn() const {
    const KingdomContext& context = KingdomContext::Instance();
    const std::string realmId = context.GetRealmIdForLevelId(Lobby().LevelId());
    return !realmId.empty() && realmId != CommunityRealmId &&
           context.GetFirstIncompleteLevelPackIdInRealm(realmId).empty();
}

void PortalKingdomComponent::OnPlayerEntered() {
    StartRoutine(PlayKingdomLobby());
}

// The rabbit is hidden in the portal, and steps out again if the lobby can't be opened.
Routine PortalKingdomComponent::PlayKingdomLobby() {
    const auto result = co_await AppOf(*this).Navigator().PlayKingdomLobby();
    if (result.success)
        co_return;
    if (result.failure)
        Toast::DisplayFailure(*result.failure);
    Reject();
}

} // namespace warren
