#pragma once

#include "engine/Rect.h"

#include <cstdint>
#include <memory>
#include <string>

namespace warren {

struct Image;
class Texture;

// The position of a sprite's pixels, on one of the shared texture pages or on its own texture.
struct Texels {
    uint16_t page = 0;
    uint16_t left = 0;
    uint16_t top = 0;
    uint16_t right = 0; // the right and the lower edge are outside
    uint16_t bottom = 0;
};

struct Sprite {
    std::string name;
    Texels texels;
    Rect bounds; // in tiles, relative to the pivot; without the transparent border

    // Null if the sprite is on the shared texture pages.
    std::shared_ptr<Texture> texture = {};
};

// Creates a sprite with its own texture. The pivot is in the centre.
Sprite MakeSprite(std::string name, const Image& pixels, float pixelsPerUnit);

} // namespace warren
