#include "app/lobbies/LinkedCommunityFilterComponent.h"

#include "app/lobbies/LobbyScene.h"
#include "backend/records/UserAppSession.h"
#include "presentation/EntityView.h"
#include "presentation/LevelView.h"
#include "presentation/wear/SkinComponent.h"
#include "shell/App.h"
#include "shell/LevelWays.h"
#include "simulation/entities/LevelEntity.h"

#include <algorithm>
#include <cctype>

namespace warren {

std::string LinkedCommunityFilterComponent::Name() const {
    std::string filter = GetFilterFromTileObjectId(Entity().Id());
    std::ranges::transform(filter, filter.begin(), [](unsigned char letter) { return std::toupper(letter); });
    return std::string(App::Instance()->GetProgram().GetMedia().GetTerms().Get("Filters/" + filter));
}

void LinkedCommunityFilterComponent::Dress() {
    const std::string skinName = "community_" + GetFilterFromTileObjectId(Entity().Id());
    if (auto* skin = Lobby().View().FindView(Entity())->Owner().GetComponent<SkinComponent>();
        skin && skin->HasOwnSkin(skinName))
        skin->SetSkin(skinName);
}

void LinkedCommunityFilterComponent::OnPlayerEntered() {
    StartRoutine(PlayCommunityLevel(GetFilterFromTileObjectId(Entity().Id())));
}

Routine LinkedCommunityFilterComponent::PlayCommunityLevel(std::string filter) {
    const auto result = co_await App::Instance()->Ways().PlayCommunityLevel(filter);
    if (result.success)
        UserAppSession::AddPlayEvent("ENTERED_COMMUNITY_FILTER_PORTAL", {{"name", filter}});
    else
        Reject();
}

} // namespace warren
