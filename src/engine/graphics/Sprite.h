#pragma once

#include "engine/Rect.h"

#include <cstdint>
#include <memory>
#include <string>

namespace warren {

struct Image;
class Texture;

// Where the pixels of a picture lie on the pages that all pictures share, or on its own texture.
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

    // Null for one on the shared pages.
    std::shared_ptr<Texture> texture = {};
};

// The whole picture on a texture of its own, its pivot in the middle.
Sprite MakeSprite(std::string name, const Image& pixels, float pixelsPerUnit);

} // namespace warren
