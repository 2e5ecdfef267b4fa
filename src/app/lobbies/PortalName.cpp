/*
 * Turns a portal's tile object into the text for its sign. WayOf() selects the case, the matching
 * component cuts the link out of the id, and the text then comes from the kingdom's data or from
 * the terms of the current language. Portals without a link to a realm or pack get a fixed text,
 * so no empty id is looked up.
 */
#include "app/lobbies/PortalName.h"

#include "app/lobbies/LinkedCommunityFilterComponent.h"
#include "app/lobbies/LinkedLevelPackComponent.h"
#include "app/lobbies/LinkedRealmComponent.h"
#include "app/lobbies/PortalWay.h"
#include "backend/kingdom/KingdomContext.h"
#include "core/MessageDisplay.h"
#include "engine/text/Terms.h"
#include "level/TileObject.h"

#include <algorithm>
#include <cctype>

namespace warren {

namespace {

std::string NameOfRealm(const std::string& realmId) {
    return realmId.empty() ? "Unlinked Realm" : KingdomContext::Instance().GetDisplayNameForRealmId(realmId, true);
}

std::string NameOfLevelPack(const std::string& packId) {
    return packId.empty() ? "Unlinked Level Pack" : KingdomContext::Instance().GetDisplayNameForLevelPackId(packId);
}

std::string NameOfFilter(std::string filter, const Terms& terms) {
    // The parameter is an unsigned char because std::toupper() is undefined for negative values,
    // which a plain char can have. A filter "new" becomes the term "Filters/NEW".
    std::ranges::transform(filter, filter.begin(), [](unsigned char character) { return std::toupper(character); });
    return terms.Get("Filters/" + filter);
}

} // namespace

std::string NameOfPortal(const TileObject& portal, const Terms& terms) {
    switch (WayOf(portal)) {
    case PortalWay::Kingdom:
        return terms.Get("KINGDOM");
    case PortalWay::Realm:
        return NameOfRealm(LinkedRealmComponent::GetRealmIdFromTileObjectId(portal.id));
    case PortalWay::LevelPack:
        return NameOfLevelPack(LinkedLevelPackComponent::GetLevelPackIdFromTileObjectId(portal.id));
    case PortalWay::CommunityLevels:
        return NameOfFilter(LinkedCommunityFilterComponent::GetFilterFromTileObjectId(portal.id), terms);
    case PortalWay::Spectate:
        return terms.Get("SPECTATE");
    case PortalWay::CreateLevel:
        return terms.Get("CREATE_LEVEL");
    case PortalWay::Nowhere:
        return {};
    }
    // Reached only by a value outside the enum, since each way returns above.
    return {};
}

void PlacePortalName(MessageDisplay& sign, const TileObject& portal) {
    constexpr float OverArch = 0.34f;
    sign.baseYPosition = portal.IsObstacleType(ObstacleType::PortalWall) ? OverArch : 0;
}

} // namespace warren
