#include "app/lobbies/LinkedCommunityFilterComponent.h"

#include "app/App.h"
#include "app/lobbies/LobbyScene.h"
#include "simulation/entities/LevelEntity.h"

#include <algorithm>
#include <cctype>

namespace warren {

std::string LinkedCommunityFilterComponent::Name() const {
    std::string filter = GetFilterFromTileObjectId(Entity().Id());
    std::ranges::transform(filter, filter.begin(), [](unsigned char letter) { return std::toupper(letter); });
    return std::string(App::Instance()->GetProgram().GetMedia().GetTerms().Get("Filters/" + filter));
}

void LinkedCommunityFilterComponent::OnPlayerEntered() {
    Lobby().Toast().DisplayInfoTerm("Coming Soon!", 3);
    Reject();
}

} // namespace warren
