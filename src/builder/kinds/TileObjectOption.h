#pragma once

namespace warren {

// What can be set for an object, in display order.
enum class TileObjectOption {
    Undefined = 0,
    Rotate = 10,
    RotationDirection = 20,
    RotationSpeed = 30,
    Speed = 35,
    PositionalMovement = 40,
    ToggleMovement = 50,
    ToggleEngine = 60,
    Toggle = 70,
    Link = 80,
    LinkRealm = 81,
    LinkLevelPack = 82,
    LinkCommunityFilter = 83,
    FreezeToggle = 90,
    FreezeGroundToggle = 91,
    FreezeGroundBreakableToggle = 92,
    CharmToggle = 100,
    Container = 110,
    Variant = 120,
    Music = 125,
    Delete = 130,
};

} // namespace warren
