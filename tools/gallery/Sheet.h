#pragma once

#include "engine/graphics/Renderer.h"
#include "engine/graphics/SpriteCache.h"
#include "presentation/Media.h"

#include <string>
#include <string_view>
#include <vector>

namespace warren {

// What stands on a sheet, in tiles from its lower left corner.
struct Sheet {
    Vector2 size;
    DrawList pictures;
};

Image DrawSheet(Renderer& renderer, Sheet& sheet, int pixelsPerTile, Color ground);

Result<Sheet> AtlasSheet(const SpriteCache& sprites, std::string_view folder);
// Every term, in one language or in "all", wrapped at a narrow width.
Result<Sheet> TextSheet(SpriteCache& sprites, std::string_view language, int pixelsPerTile);
Result<Sheet> RigSheet(const SpriteCache& sprites, std::string_view name, const std::vector<std::string>& animations);

// Every character facing south, north, east and west, at four moments each of what it does most.
Result<Sheet> CharacterSheet(Media& media);

// Everything of the class that players can wear: "rabbit" or "ring".
Result<Sheet> ItemSheet(Media& media, std::string_view itemClass);

// A row for each effect, at 8 moments of its life.
Result<Sheet> ParticleSheet(const SpriteCache& sprites, const std::vector<std::string>& names);

} // namespace warren
