#pragma once

#include "BakedPicture.h"

#include "engine/Color.h"
#include "engine/Rect.h"

#include <functional>

namespace warren {

// An image that is computed point by point. Points are in tiles relative to the pivot; x points right, y down.
struct Painting {
    std::string folder;
    std::string name;
    Rect area;
    int pixelsPerTile = PixelsPerTile;
    std::function<Color(Vector2)> paint;
};

// Uses all processor cores. The result is always the same.
BakedPictures Paint(const std::vector<Painting>& paintings);

} // namespace warren
