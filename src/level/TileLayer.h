#pragma once

#include "engine/EnumNames.h"

#include <cstdint>
#include <string_view>

namespace warren {

// The layers of a cell, from below. Each holds one object at most, items aside. An object that the catalogue does not
// know is in none.
enum class TileLayer : int32_t { None, WaterSurface, Terrain, Bottom, Middle, Top };

inline constexpr EnumName TileLayerNames[] = {
    {"WaterSurface", 1}, {"Terrain", 2}, {"Bottom", 3}, {"Middle", 4}, {"Top", 5},
};
template<> inline constexpr std::span<const EnumName> NamesOf<TileLayer> = TileLayerNames;

// The drawing layers have the same names.
namespace TileLayerHelper {

// "Default" for None.
std::string_view SortingLayerName(TileLayer layer);

// Middle for a name that is none of the five.
TileLayer FromSortingLayerName(std::string_view name);

} // namespace TileLayerHelper

} // namespace warren
