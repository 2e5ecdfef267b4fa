/*
 * Classifies objects by type, subtype, material, element and layer. The subtype is a plain number
 * that has a meaning only together with the type, so the Is...Type methods check both. TileObject
 * derives from TileObjectKind, and Kind and SetKind let callers read, compare or replace just this
 * part of an object.
 */
#pragma once

#include "engine/EnumNames.h"
#include "level/MaterialType.h"
#include "level/TileLayer.h"

#include <cstdint>

// Types and subtypes of objects. The catalogue, the server and the hashes of stored levels use their numbers.
namespace warren {

enum class TileObjectType : int32_t { None, Special, Obstacle, Item, Ground, OffGround };

// Repeats the numbers of the enumeration by hand, so a new type needs an entry here too.
inline constexpr EnumName TileObjectTypeNames[] = {
    {"None", 0}, {"Special", 1}, {"Obstacle", 2}, {"Item", 3}, {"Ground", 4}, {"OffGround", 5},
};
template<> inline constexpr std::span<const EnumName> NamesOf<TileObjectType> = TileObjectTypeNames;

enum class ElementalType : int32_t { None, Fire, Ice, Charm, Poison, Bomb };

inline constexpr EnumName ElementalTypeNames[] = {
    {"None", 0}, {"Fire", 1}, {"Ice", 2}, {"Charm", 3}, {"Poison", 4}, {"Bomb", 5},
};
template<> inline constexpr std::span<const EnumName> NamesOf<ElementalType> = ElementalTypeNames;

// Each type has its own enumeration of subtypes.
enum class SpecialType : int32_t { None, Rabbit, EndGoal };

// The numbers are written out and have gaps, so a new entry must not renumber the others. They are
// unique only within this enumeration: 1 is Saw here, but KeyMetal in ItemType and Rabbit in
// SpecialType.
enum class ObstacleType : int32_t {
    None = 0,
    Saw = 1,
    SawRotating = 2,
    Bomb = 4,
    WallMetal = 5,
    WallWood = 6,
    Crate = 7,
    Lock = 8,
    Lever = 9,
    Goat = 10,
    Spikes = 12,
    Plate = 13,
    Projectile = 18,
    Tree = 22,
    ElementPit = 24,
    Fire = 25,
    Turret = 26,
    Piston = 28,
    Paddle = 29,
    Explosion = 32,
    Poison = 33,
    Ice = 34,
    River = 35,
    Bramblewick = 36,
    Hole = 37,
    Teleporter = 38,
    GroundIce = 39,
    WallBrick = 40,
    Snowman = 41,
    WallShield = 54,
    PortalGround = 55,
    PortalWall = 66,
    Engine = 85,
};

enum class ItemType : int32_t {
    None = 0,
    KeyMetal = 1,
    Crown = 2,
    PotionLand = 3,
    Gold = 5,
    KeyWood = 6,
    PotionCharm = 8,
    Reward = 10,
    GemPortal = 11,
    Gem = 12,
    KeyStone = 101,
    KeyGold = 159,
};

// Numbered by position, from None = 0 to BreakableIce = 4, so a new value belongs at the end;
// inserted earlier, it would shift the ones after it.
enum class GroundType : int32_t { None, Solid, Breakable, Potion, BreakableIce };

enum class OffGroundType : int32_t { None, Water, Lava, Empty };

// What the catalogue says about all objects with the same name.
struct TileObjectKind {
    TileObjectType type = TileObjectType::None;
    // A value from the enumeration that belongs to `type`: 5 means WallMetal for an Obstacle, but
    // Gold for an Item.
    int32_t subType = 0;
    MaterialType materialType = MaterialType::None;
    ElementalType elementalType = ElementalType::None;
    TileLayer layer = TileLayer::None;

    bool IsSpecial() const { return type == TileObjectType::Special; }
    bool IsObstacle() const { return type == TileObjectType::Obstacle; }
    bool IsItem() const { return type == TileObjectType::Item; }
    bool IsGround() const { return type == TileObjectType::Ground; }

    // The type is checked first because subtype numbers overlap. For an Obstacle with subtype 1,
    // IsObstacleType(Saw) is true and IsItemType(KeyMetal) is false.
    bool IsSpecialType(SpecialType specialType) const { return IsSpecial() && HasSubType(specialType); }
    bool IsObstacleType(ObstacleType obstacleType) const { return IsObstacle() && HasSubType(obstacleType); }
    bool IsItemType(ItemType itemType) const { return IsItem() && HasSubType(itemType); }
    bool IsGroundType(GroundType groundType) const { return IsGround() && HasSubType(groundType); }

    const TileObjectKind& Kind() const { return *this; }
    // Assigns only the fields of this struct. Called on a TileObject, it leaves the id, name and
    // other members as they are.
    void SetKind(const TileObjectKind& kind) { *this = kind; }

    // Compares all five fields, including the layer. Tile::ObjectSimilarTo therefore evens out the
    // layer before it compares.
    friend bool operator==(const TileObjectKind&, const TileObjectKind&) = default;

private:
    template<class SubType> bool HasSubType(SubType value) const { return subType == static_cast<int32_t>(value); }
};

} // namespace warren
