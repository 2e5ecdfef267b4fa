#pragma once

#include "engine/graphics/Renderer.h"
#include "engine/graphics/SpriteCache.h"
#include "presentation/Media.h"

#include <string>
#include <string_view>
#include <vector>

namespace warren {

// What is drawn on a sheet, in tiles from its lower left corner.
struct Sheet {
    Vector2 size;
    DrawList pictures;
};

Image DrawSheet(Renderer& renderer, Sheet& sheet, int pixelsPerTile, Color ground);

Result<Sheet> AtlasSheet(const SpriteCache& sprites, std::string_view folder);
// Draws all strings of the game, wrapped at a narrow width. `language` is a language code or "all".
Result<Sheet> TextSheet(SpriteCache& sprites, std::string_view language, int pixelsPerTile);

Result<Sheet> RigSheet(const SpriteCache& sprites, std::string_view name, const std::vector<std::string>& animations);

// Draws each character from four sides, with four frames of each of its main animations.
Result<Sheet> CharacterSheet(Media& media);

// Draws all skins of an item class, which is "rabbit" or "ring".
Result<Sheet> ItemSheet(Media& media, std::string_view itemClass);

// Draws a row for each effect, at eight moments from its beginning to its end.
Result<Sheet> ParticleSheet(const SpriteCache& sprites, const std::vector<std::string>& names);

} // namespace warren
