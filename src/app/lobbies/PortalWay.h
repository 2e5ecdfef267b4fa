#pragma once

namespace warren {

struct TileObject;

// What a portal of a lobby leads to. The part of the portal's id after the dot names the realm, pack or filter:
// "realm.forest".
enum class PortalWay { Nowhere, Kingdom, Realm, LevelPack, CommunityLevels, Spectate, CreateLevel };

PortalWay WayOf(const TileObject& portal);

} // namespace warren
