#pragma once

#include "engine/Rect.h"

#include <cstdint>
#include <string>

namespace warren {

// Where the pixels of a picture lie on the pages that all pictures share.
struct Texels {
    uint16_t page = 0;
    uint16_t left = 0;
    uint16_t top = 0;
    uint16_t right = 0; // the right and the lower edge lie outside
    uint16_t bottom = 0;
};

// A picture that can be drawn.
struct Sprite {
    std::string name;
    Texels texels;
    Rect bounds; // in tiles, around its pivot; the empty rim of the picture is cut away
};

} // namespace warren
