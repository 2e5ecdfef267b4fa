/*
 * Finds sprites by name in a SpriteCache, trying the icon folders in order until one has the name,
 * then the cards if either will do.
 */
#include "ui/SpriteAtlasHelper.h"

namespace warren::SpriteAtlasHelper {

const Sprite* GetCardSprite(const SpriteCache& sprites, std::string_view entityName) {
    return sprites.Find(CardSpriteAtlasResourcePath, entityName);
}

const Sprite* GetIconSprite(const SpriteCache& sprites, std::string_view iconName) {
    for (const std::string& path : IconSpriteAtlasResourcePaths) {
        if (const Sprite* sprite = sprites.Find(path, iconName))
            return sprite;
    }
    return nullptr;
}

const Sprite* GetIconOrCardSprite(const SpriteCache& sprites, std::string_view name) {
    const Sprite* icon = GetIconSprite(sprites, name);
    return icon ? icon : GetCardSprite(sprites, name);
}

// The pointers lead into the atlases' own lists, so they hold only while the cache keeps those
// unchanged. An atlas that isn't found adds nothing.
std::vector<const Sprite*> IterateIconsAndCards(const SpriteCache& sprites) {
    std::vector<const Sprite*> all;
    for (const std::string_view path : {IconSpriteAtlasResourcePath, CardSpriteAtlasResourcePath}) {
        if (const SpriteAtlas* atlas = sprites.GetSpriteAtlas(path)) {
            for (const Sprite& sprite : atlas->sprites)
                all.push_back(&sprite);
        }
    }
    return all;
}

} // namespace warren::SpriteAtlasHelper
