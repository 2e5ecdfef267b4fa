#pragma once

#include "engine/graphics/SpriteCache.h"

#include <string>
#include <string_view>
#include <vector>

// The pictures that lists, rewards and the builder's cards show. Null when there is none.
namespace warren::SpriteAtlasHelper {

inline constexpr std::string_view CardSpriteAtlasResourcePath = "ui/cards";
inline constexpr std::string_view IconSpriteAtlasResourcePath = "ui/icons";

// Where icons are looked for, the first that has one wins. More may be added at start-up.
inline std::vector<std::string> IconSpriteAtlasResourcePaths = {std::string(IconSpriteAtlasResourcePath)};

const Sprite* GetCardSprite(const SpriteCache& sprites, std::string_view entityName);
const Sprite* GetIconSprite(const SpriteCache& sprites, std::string_view iconName);

// All icons, then all cards.
std::vector<const Sprite*> IconsAndCards(const SpriteCache& sprites);

} // namespace warren::SpriteAtlasHelper
