#pragma once

#include "engine/EnumNames.h"

#include <array>
#include <cstdint>
#include <string>

namespace warren {

struct TileObject;

enum class MaterialType : int32_t {
    None,
    Player,
    Enemy,
    Bomb,
    Ground,
    Wood,
    Stone,
    Metal,
    Projectile,
    Holy,
    Ice,
    Gold
};

inline constexpr EnumName MaterialTypeNames[] = {
    {"None", 0},  {"Player", 1}, {"Enemy", 2},      {"Bomb", 3}, {"Ground", 4}, {"Wood", 5},
    {"Stone", 6}, {"Metal", 7},  {"Projectile", 8}, {"Holy", 9}, {"Ice", 10},   {"Gold", 11},
};
template<> inline constexpr std::span<const EnumName> NamesOf<MaterialType> = MaterialTypeNames;

namespace MaterialTypeExtensions {

inline constexpr std::array MetalMaterialTypes = {MaterialType::Metal, MaterialType::Gold};

// Wood 1, stone 2, metal and gold 3; 0 for a material that has no hardness.
int HardnessByMaterialType(MaterialType material);

// False for null, and for a material without hardness.
bool IsHardnessComparable(const TileObject* object);

// Returns false, with a warning, if either has no hardness.
bool IsHarderThan(const TileObject* a, const TileObject* b);
bool IsHarderOrEqualTo(const TileObject* a, const TileObject* b);

bool IsSoftish(MaterialType material);

// Returns the name in lower case, such as "wood".
std::string ToAssetName(MaterialType material);

std::string DestroySoundResourcePath(MaterialType material);

} // namespace MaterialTypeExtensions

} // namespace warren
