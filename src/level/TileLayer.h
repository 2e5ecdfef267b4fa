#pragma once

#include "engine/EnumNames.h"

#include <cstdint>
#include <string_view>

namespace warren {

// The layers of a cell, from bottom to top. Each holds at most one object that isn't an item (see TileObjectType), and
// any number of items. Objects that the catalogue doesn't know are in the layer None.
enum class TileLayer : int32_t { None, WaterSurface, Terrain, Bottom, Middle, Top };

inline constexpr EnumName TileLayerNames[] = {
    {"WaterSurface", 1}, {"Terrain", 2}, {"Bottom", 3}, {"Middle", 4}, {"Top", 5},
};
template<> inline constexpr std::span<const EnumName> NamesOf<TileLayer> = TileLayerNames;

// Converts from and to SortingLayer, which has the same names.
namespace TileLayerHelper {

// Returns "Default" for None.
std::string_view SortingLayerName(TileLayer layer);

// Returns Middle for an unknown name.
TileLayer FromSortingLayerName(std::string_view name);

} // namespace TileLayerHelper

} // namespace warren
