#pragma once

#include "engine/graphics/Image.h"
#include "engine/graphics/RectanglePacker.h"

#include <map>
#include <string>
#include <vector>

// Packs pictures into as few sprite sheets as possible.
namespace warren::SpriteSheetGenerator {

using Textures = std::map<std::string, const Image*>; // by name

// The position of a picture on its sheet, in pixels from the upper left corner.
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

// Finds the smallest sheet that holds all textures: starts with the largest and halves it as long as they fit. With
// `square` it halves both sides, otherwise height and width in turn. If not even the largest sheet holds all, it
// contains those that fit.
struct TexturePacker {
    Image texture; // has the size of the sheet, but no pictures in it yet
    RectanglePacker packer;

    TexturePacker(int maxDimension, int padding, const Textures& textures, bool square);
};

// Textures larger than a sheet are skipped, with a warning.
std::vector<SpriteSheet> GenerateSpriteSheets(const Textures& textures, int maxDimension, int padding, bool square);

} // namespace warren::SpriteSheetGenerator
