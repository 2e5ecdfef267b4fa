/*
 * Turns a theme into decal sprites or a skin name by building atlas paths and matching sprite
 * names. The sprite pointers lead into atlases held by the SpriteCache, so they mustn't outlive
 * them. A missing atlas adds no sprites.
 */
#include "presentation/decals/DecalPictures.h"

#include "engine/graphics/SpriteCache.h"

#include <string>

namespace warren {

DecalPictures::OfGround DecalPictures::FindGroundPictures(const SpriteCache& sprites, Theme theme) {
    OfGround pictures;
    const SpriteAtlas* atlas =
        sprites.GetSpriteAtlas("SpriteAtlases/Decals/" + std::string(ThemeExtensions::ToAssetName(theme)));
    if (!atlas)
        return pictures;
    for (const Sprite& sprite : atlas->sprites) {
        // For example, "ground_rare_1" goes to the rare pictures and "ground_1" to the common
        // ones. Names without the prefix are skipped.
        if (sprite.name.starts_with("ground"))
            (sprite.name.find("rare") != std::string::npos ? pictures.rare : pictures.common).push_back(&sprite);
    }
    return pictures;
}

std::vector<const Sprite*> DecalPictures::FindDestroyPictures(const SpriteCache& sprites, std::string_view name,
                                                              Theme theme) {
    std::vector<const Sprite*> pictures;
    const auto collect = [&](Theme folder) {
        const SpriteAtlas* atlas =
            sprites.GetSpriteAtlas("Sprites/DestroyDecals/" + std::string(ThemeExtensions::ToAssetName(folder)));
        if (!atlas)
            return;
        for (const Sprite& sprite : atlas->sprites) {
            // Cuts at the last underscore, so "ash_pile_2" gives "ash_pile". A name without an
            // underscore is compared whole.
            if (std::string_view(sprite.name).substr(0, sprite.name.rfind('_')) == name)
                pictures.push_back(&sprite);
        }
    };
    collect(Theme::Universal);
    // Without this check, the sprites of the universal atlas would be listed twice.
    if (theme != Theme::Universal)
        collect(theme);
    return pictures;
}

std::string_view DecalPictures::LiquidSkin(Theme theme) {
    return ThemeExtensions::ToAssetName(theme == Theme::Snow ? Theme::Forest : theme);
}

} // namespace warren
