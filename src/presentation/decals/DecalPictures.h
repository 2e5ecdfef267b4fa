#pragma once

#include "level/Theme.h"

#include <string_view>
#include <vector>

namespace warren {

struct Sprite;
class SpriteCache;

// Which pictures may lie on the ground of a theme.
namespace DecalPictures {

struct OfGround {
    std::vector<const Sprite*> common;
    std::vector<const Sprite*> rare;
};

OfGround FindGroundPictures(const SpriteCache& sprites, Theme theme);

// Of the theme and of all themes; "crater" has the pictures "crater_1", "crater_2"...
std::vector<const Sprite*> FindDestroyPictures(const SpriteCache& sprites, std::string_view name, Theme theme);

// Of figures in the liquid: snow lies around the same water as the forest.
std::string_view LiquidSkin(Theme theme);

} // namespace DecalPictures

} // namespace warren
