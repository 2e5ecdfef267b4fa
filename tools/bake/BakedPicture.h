#pragma once

#include "engine/Vector.h"
#include "engine/graphics/Image.h"

#include <string>
#include <vector>

namespace warren {

inline constexpr int PixelsPerTile = 128;

// A picture as the art makes it, before it has a place on a page.
struct BakedPicture {
    std::string folder;
    std::string name;
    Image image;
    Vector2 pivot;                     // in pixels from the upper left corner
    int pixelsPerTile = PixelsPerTile; // fewer for what is soft anyway
};

using BakedPictures = std::vector<BakedPicture>;

} // namespace warren
