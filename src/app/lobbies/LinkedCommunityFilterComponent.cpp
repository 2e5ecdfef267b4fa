/*
 * Reads a community filter from the portal's object id and uses it twice: to choose the portal's
 * skin, and to ask the navigator for a level when the player enters. The event is recorded only
 * after the navigator reports success; otherwise the portal calls Reject().
 */
#include "app/lobbies/LinkedCommunityFilterComponent.h"

#include "app/lobbies/LobbyScene.h"
#include "backend/records/UserAppSession.h"
#include "presentation/EntityView.h"
#include "presentation/LevelView.h"
#include "presentation/wear/SkinComponent.h"
#include "shell/App.h"
#include "shell/LevelNavigator.h"
#include "simulation/entities/LevelEntity.h"

namespace warren {

void LinkedCommunityFilterComponent::Dress(const LevelView& level, const LevelEntity& portal) {
    // The filter "recommended" gives "community_recommended". If the portal has no such skin, its
    // look stays unchanged.
    const std::string skinName = "community_" + GetFilterFromTileObjectId(portal.Id());
    if (auto* skin = level.FindView(portal)->Owner().GetComponent<SkinComponent>(); skin && skin->HasOwnSkin(skinName))
        skin->SetSkin(skinName);
}

void LinkedCommunityFilterComponent::Dress() {
    Dress(Lobby().View(), Entity());
}

void LinkedCommunityFilterComponent::OnPlayerEntered() {
    StartRoutine(PlayCommunityLevel(GetFilterFromTileObjectId(Entity().Id())));
}

Routine LinkedCommunityFilterComponent::PlayCommunityLevel(std::string filter) {
    const auto result = co_await AppOf(*this).Navigator().PlayCommunityLevel(filter);
    if (result.success)
        UserAppSession::AddPlayEvent("ENTERED_COMMUNITY_FILTER_PORTAL", {{"name", filter}});
    else
        Reject();
}

} // namespace warren
