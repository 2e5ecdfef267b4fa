/*
 * Leads from a portal to the lobby of the realm named in the portal's object id. A player without
 * a user id is told to sign in and rejected. For the community realm, an offer to create an
 * account may come first. PlayRealmLobby() then asks the navigator, and records the event on
 * success or rejects the player. Dress() uses the same realm id for the portal's look.
 */
#include "app/lobbies/LinkedRealmComponent.h"

#include "app/lobbies/LobbyScene.h"
#include "app/modals/account/CreateAccountOffer.h"
#include "backend/kingdom/KingdomContext.h"
#include "backend/records/User.h"
#include "backend/records/UserAppSession.h"
#include "presentation/EntityView.h"
#include "presentation/LevelView.h"
#include "presentation/PortalGemsComponent.h"
#include "presentation/wear/SkinComponent.h"
#include "shell/App.h"
#include "shell/LevelNavigator.h"
#include "simulation/entities/LevelEntity.h"

namespace warren {

bool LinkedRealmComponent::LeadsOn() const {
    return KingdomContext::Instance().GetNextRealmId() == GetRealmIdFromTileObjectId(Entity().Id());
}

// Gives the portal the skin of its realm, if there is one.
void LinkedRealmComponent::Dress() {
    const std::string realmId = GetRealmIdFromTileObjectId(Entity().Id());
    const SceneObject& view = Lobby().View().FindView(Entity())->Owner();
    if (auto* skin = view.GetComponent<SkinComponent>(); skin && skin->HasOwnSkin(realmId))
        skin->SetSkin(realmId);
    // The community portal keeps the gem count it has.
    if (auto* gems = view.GetComponent<PortalGemsComponent>(); gems && realmId != CommunityRealmId)
        gems->SetCount(PortalGemsComponent::MaxCount);
}

void LinkedRealmComponent::OnPlayerEntered() {
    if (User::Current().id.empty()) {
        Lobby().DisplayMustBeSignedInToPlay();
        Reject();
        return;
    }
    const std::string realmId = GetRealmIdFromTileObjectId(Entity().Id());
    // Shared by both paths below: called directly, or handed to the offer together with a callback
    // that rejects the player.
    const auto play = [this, realmId] { StartRoutine(PlayRealmLobby(realmId)); };
    if (realmId == CommunityRealmId && CreateAccountOffer::IsDue())
        CreateAccountOffer::DisplayOnce(Lobby(), [this] { Reject(); }, play);
    else
        play();
}

Routine LinkedRealmComponent::PlayRealmLobby(std::string realmId) {
    const auto result = co_await AppOf(*this).Navigator().PlayRealmLobby(realmId);
    if (result.success)
        UserAppSession::AddPlayEvent("ENTERED_REALM_PORTAL",
                                     {{"name", KingdomContext::Instance().GetNameForRealmId(realmId)}});
    else
        Reject();
}

} // namespace warren
