/*
 * Mirrors the saved look of a tile, and defines its hash and stored fields. MirrorX adapts the
 * open sides, the corners and the depth sprite, each in its own way, and leaves the sort order
 * alone.
 */
#include "level/TilesetInfo.h"

#include "engine/Record.h"
#include "engine/Reproducible.h"

#include <algorithm>
#include <utility>

namespace warren {

namespace {

Direction8 Mirrored(Direction8 corner) {
    switch (corner) {
    case Direction8::NorthEast:
        return Direction8::NorthWest;
    case Direction8::SouthEast:
        return Direction8::SouthWest;
    case Direction8::SouthWest:
        return Direction8::SouthEast;
    case Direction8::NorthWest:
        return Direction8::NorthEast;
    default:
        return corner;
    }
}

} // namespace

void TilesetInfo::MirrorX() {
    directionsString = DirectionExtensions::MirrorXDirectionString(directionsString);

    // Replaces each corner by its mirror image, at the end of the list. If the list already has the mirror image of a
    // corner, both stay.
    for (const Direction8 corner : std::vector(cornerDirections)) {
        // The loop runs over a copy because the list changes here. {NorthEast, SouthEast} becomes
        // {SouthEast, NorthWest} and then {NorthWest, SouthWest}. A direction that isn't a corner
        // is its own mirror image, so it is found and stays.
        if (std::ranges::find(cornerDirections, Mirrored(corner)) == cornerDirections.end()) {
            cornerDirections.erase(std::ranges::find(cornerDirections, corner));
            cornerDirections.push_back(Mirrored(corner));
        }
    }

    constexpr std::pair<std::string_view, std::string_view> DepthSprites[] = {
        {"w", "e"}, {"e", "w"}, {"corner_es", "corner_sw"}, {"corner_sw", "corner_es"}};
    for (const auto& [name, mirrored] : DepthSprites) {
        if (depthSpriteName == name) {
            depthSpriteName = mirrored;
            // Without this, "w" would become "e" and the next entry would turn it back into "w".
            break;
        }
    }
}

// Must not use fields that operator== ignores, or equal values could get different hashes.
int32_t TilesetInfo::GetHashCode() const {
    return StringHash(directionsString);
}

template<> Record<TilesetInfo> Describe() {
    return {
        {"directionsString", &TilesetInfo::directionsString},
        {"cornerDirections", &TilesetInfo::cornerDirections, Field::OmitEmpty},
        {"depthSpriteName", &TilesetInfo::depthSpriteName},
        {"depthSortOrder", &TilesetInfo::depthSortOrder},
    };
}

} // namespace warren
