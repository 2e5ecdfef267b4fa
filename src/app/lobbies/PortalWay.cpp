/*
 * Classifies a portal by its name first, so the id of a kingdom portal doesn't matter, and
 * otherwise by the start of its id.
 */
#include "app/lobbies/PortalWay.h"

#include "level/TileObject.h"

#include <string_view>
#include <utility>

namespace warren {

namespace {

constexpr std::pair<std::string_view, PortalWay> WaysById[] = {
    {"realm", PortalWay::Realm},
    {"level_pack", PortalWay::LevelPack},
    {"community_play", PortalWay::CommunityLevels},
    {"spectate", PortalWay::Spectate},
    {"create_level", PortalWay::CreateLevel},
};

} // namespace

PortalWay WayOf(const TileObject& portal) {
    if (portal.name == "portal_ground_kingdom")
        return PortalWay::Kingdom;
    const std::string_view id = portal.id;
    for (const auto& [start, way] : WaysById) {
        // Compares the whole part before the dot: "realm" and "realm.forest" match,
        // "realms.forest" doesn't.
        if (id.substr(0, id.find('.')) == start)
            return way;
    }
    return PortalWay::Nowhere;
}

} // namespace warren
