#pragma once

#include "level/Theme.h"

#include <string_view>
#include <vector>

namespace warren {

struct Sprite;
class SpriteCache;

// Finds the sprites for the ground of a theme.
namespace DecalPictures {

struct OfGround {
    std::vector<const Sprite*> common;
    std::vector<const Sprite*> rare;
};

OfGround FindGroundPictures(const SpriteCache& sprites, Theme theme);

// Returns the sprites for this theme and those for all themes. For "crater", these are
// "crater_1", "crater_2" and so on.
std::vector<const Sprite*> FindDestroyPictures(const SpriteCache& sprites, std::string_view name, Theme theme);

// The skin of animals in the liquid. In the snow theme, they look like those of the forest.
std::string_view LiquidSkin(Theme theme);

} // namespace DecalPictures

} // namespace warren
