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

std::vector<const Sprite*> IconsAndCards(const SpriteCache& sprites) {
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
