#pragma once

#include "engine/EnumNames.h"
#include "engine/graphics/DrawList.h"
#include "level/TileLayer.h"

#include <cstdint>

namespace warren {

// The drawing layers of a level, from back to front.
enum class SortingLayer : int32_t {
    Background, // the liquid
    Sand,
    Depth, // sinking objects, and the sides of the land below its surface
    WaterSurface,
    Terrain,
    Bottom,
    Middle,
    Default,
    Top,
    Weather,
    Messages,
    BuilderEntityDrag,
};

inline constexpr EnumName SortingLayerNames[] = {
    {"Background", 0}, {"Sand", 1},    {"Depth", 2}, {"WaterSurface", 3}, {"Terrain", 4},   {"Bottom", 5},
    {"Middle", 6},     {"Default", 7}, {"Top", 8},   {"Weather", 9},      {"Messages", 10}, {"BuilderEntityDrag", 11},
};
template<> inline constexpr std::span<const EnumName> NamesOf<SortingLayer> = SortingLayerNames;

// Drawing orders within the Terrain layer. All objects there are flat, so their rows don't matter.
enum class StaticSortingOrder : int32_t {
    Ground,
    GroundOuterCorner,
    GroundInnerCorner,
    StaticDecal,
    AnimatedDecal,
    TerrainDecoration,
    DestroyDecalCrater,
    DestroyDecal,
    Light,
};

constexpr SortingLayer ToSortingLayer(TileLayer layer) {
    switch (layer) {
    case TileLayer::WaterSurface:
        return SortingLayer::WaterSurface;
    case TileLayer::Terrain:
        return SortingLayer::Terrain;
    case TileLayer::Bottom:
        return SortingLayer::Bottom;
    case TileLayer::Middle:
        return SortingLayer::Middle;
    case TileLayer::Top:
        return SortingLayer::Top;
    default:
        return SortingLayer::Default;
    }
}

constexpr DrawOrder OrderIn(SortingLayer layer, int32_t order) {
    return {static_cast<int32_t>(layer), order};
}
constexpr DrawOrder OrderOf(StaticSortingOrder order) {
    return OrderIn(SortingLayer::Terrain, static_cast<int32_t>(order));
}

} // namespace warren
