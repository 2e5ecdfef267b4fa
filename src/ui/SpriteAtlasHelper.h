#pragma once

#include "engine/graphics/SpriteCache.h"

#include <string>
#include <string_view>
#include <vector>

// Finds the sprites for lists and rewards. The functions return null if there is no such sprite.
namespace warren::SpriteAtlasHelper {

inline constexpr std::string_view CardSpriteAtlasResourcePath = "ui/things";
inline constexpr std::string_view IconSpriteAtlasResourcePath = "ui/icons";

// The folders in which icons are looked for, in this order. More may be added at the start of the program.
inline std::vector<std::string> IconSpriteAtlasResourcePaths = {std::string(IconSpriteAtlasResourcePath)};

const Sprite* GetCardSprite(const SpriteCache& sprites, std::string_view entityName);
const Sprite* GetIconSprite(const SpriteCache& sprites, std::string_view iconName);
const Sprite* GetIconOrCardSprite(const SpriteCache& sprites, std::string_view name);

// All icons, then all cards.
std::vector<const Sprite*> IterateIconsAndCards(const SpriteCache& sprites);

} // namespace warren::SpriteAtlasHelper
