#pragma once

#include "engine/Vector.h"
#include "engine/graphics/Image.h"

#include <string>
#include <vector>

namespace warren {

inline constexpr int PixelsPerTile = 128;

// An image that hasn't been packed onto a texture page yet.
struct BakedPicture {
    std::string folder;
    std::string name;
    Image image;
    Vector2 pivot;                     // in pixels from the upper left corner
    int pixelsPerTile = PixelsPerTile; // lower for blurred images
};

using BakedPictures = std::vector<BakedPicture>;

} // namespace warren
