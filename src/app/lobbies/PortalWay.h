#pragma once

namespace warren {

struct TileObject;

// Where a portal of a lobby leads to. Which realm, pack or sort of level it is stands behind the dot of its id.
enum class PortalWay { Nowhere, Kingdom, Realm, LevelPack, CommunityLevels, Spectate, CreateLevel };

PortalWay WayOf(const TileObject& portal);

} // namespace warren
