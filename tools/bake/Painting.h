#pragma once

#include "BakedPicture.h"

#include "engine/Color.h"
#include "engine/Rect.h"

#include <functional>

namespace warren {

// A picture that is computed point by point. Points are in tiles around the pivot, x to the right and y downwards.
struct Painting {
    std::string folder;
    std::string name;
    Rect area;
    int pixelsPerTile = PixelsPerTile;
    std::function<Color(Vector2)> paint;
};

// On all cores; the result is always the same.
BakedPictures Paint(const std::vector<Painting>& paintings);

} // namespace warren
