#include "app/lobbies/PortalName.h"

#include "app/lobbies/LinkedCommunityFilterComponent.h"
#include "app/lobbies/LinkedLevelPackComponent.h"
#include "app/lobbies/LinkedRealmComponent.h"
#include "backend/kingdom/KingdomContext.h"
#include "level/TileObject.h"
#include "shell/App.h"

#include <algorithm>
#include <cctype>

namespace warren {

namespace {

std::string Translated(const std::string& term) {
    return std::string(App::Instance()->GetProgram().GetMedia().GetTerms().Get(term));
}

std::string NameOfRealm(const std::string& realmId) {
    return realmId.empty() ? "Unlinked Realm" : KingdomContext::Instance().GetDisplayNameForRealmId(realmId, true);
}

std::string NameOfLevelPack(const std::string& packId) {
    return packId.empty() ? "Unlinked Level Pack" : KingdomContext::Instance().GetDisplayNameForLevelPackId(packId);
}

std::string NameOfFilter(std::string filter) {
    std::ranges::transform(filter, filter.begin(), [](unsigned char letter) { return std::toupper(letter); });
    return Translated("Filters/" + filter);
}

} // namespace

std::string NameOfPortal(const TileObject& portal) {
    const std::string& id = portal.id;
    if (portal.name == "portal_ground_kingdom")
        return Translated("KINGDOM");
    if (id.starts_with("realm."))
        return NameOfRealm(LinkedRealmComponent::GetRealmIdFromTileObjectId(id));
    if (id.starts_with("level_pack."))
        return NameOfLevelPack(LinkedLevelPackComponent::GetLevelPackIdFromTileObjectId(id));
    if (id.starts_with("community_play."))
        return NameOfFilter(LinkedCommunityFilterComponent::GetFilterFromTileObjectId(id));
    if (id == "spectate")
        return Translated("SPECTATE");
    return id == "create_level" ? Translated("CREATE_LEVEL") : std::string();
}

float HeightOfPortalName(const TileObject& portal) {
    return portal.IsObstacleType(ObstacleType::PortalWall) ? 0.2f : -0.45f;
}

} // namespace warren
