#pragma once

#include "engine/graphics/Image.h"
#include "engine/graphics/RectanglePacker.h"

#include <map>
#include <string>
#include <vector>

// Packs pictures onto as few sheets as they need.
namespace warren::SpriteSheetGenerator {

using Textures = std::map<std::string, const Image*>; // by name

// Where a picture lies on its sheet, in pixels from the upper left corner.
struct AtlasAsset {
    std::string name;
    float x = 0;
    float y = 0;
    float width = 0;
    float height = 0;
};

struct Atlas {
    std::vector<AtlasAsset> assets;
};

struct SpriteSheet {
    Image packedTexture;
    std::vector<AtlasAsset> atlasAssets;
};

// Finds the smallest sheet for all textures by halving the largest one again and again: to squares, or in height and
// width in turn. When even the largest can't take them all, it holds what has room.
struct TexturePacker {
    Image texture; // still clear
    RectanglePacker packer;

    TexturePacker(int maxDimension, int padding, const Textures& textures, bool square);
};

// What is larger than a sheet is left out, with a warning.
std::vector<SpriteSheet> GenerateSpriteSheets(const Textures& textures, int maxDimension, int padding, bool square);

} // namespace warren::SpriteSheetGenerator
