#pragma once

#include "core/Direction.h"
#include "engine/RecordFwd.h"

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace warren {

// How an object that joins its neighbours was drawn when the level was last saved.
struct TilesetInfo {
    std::string directionsString; // open sides, such as "es" for east and south; only this is compared and hashed
    std::vector<Direction8> cornerDirections;
    std::string depthSpriteName; // the sprite below the tile, such as "w" or "corner_sw"
    std::optional<int32_t> depthSortOrder;

    // Swaps left and right.
    void MirrorX();

    int32_t GetHashCode() const;

    friend bool operator==(const TilesetInfo& a, const TilesetInfo& b) {
        return a.directionsString == b.directionsString;
    }
};

template<> Record<TilesetInfo> Describe();

} // namespace warren
