/*
 * Loads the sprite sheets and finds atlases by path and sprites by name. Load() passes every atlas
 * through Add(), which sorts its sprites, and SpriteAtlas::Find() relies on that order for its
 * binary search. The atlases stay owned by the cache, which hands out plain pointers.
 */
#include "engine/graphics/SpriteCache.h"

#include "engine/Resources.h"
#include "engine/graphics/SpriteSheetFile.h"

#include <algorithm>
#include <utility>

namespace warren {

const Sprite* SpriteAtlas::Find(std::string_view name) const {
    const auto found = std::ranges::lower_bound(sprites, name, {}, &Sprite::name);
    // The search yields the first name that isn't smaller, which may be a different one, so the
    // name is compared again.
    return found != sprites.end() && found->name == name ? &*found : nullptr;
}

Result<std::unique_ptr<SpriteCache>> SpriteCache::Load() {
    const auto file = Resources::PathOf("sprites.bin");
    Result<SpriteSheetFile> sheets = file ? SpriteSheetFile::Read(*file) : Failure{"there is no sprites.bin"};
    if (!sheets)
        return Failure{"the pictures can't be read: " + sheets.Error()};
    auto pages = std::make_unique<TexturePages>(std::move(sheets->pages), std::move(sheets->owner));
    std::unique_ptr<SpriteCache> cache(new SpriteCache(std::move(pages)));
    for (SpriteAtlas& atlas : sheets->atlases)
        cache->Add(std::move(atlas));
    return cache;
}

const SpriteAtlas* SpriteCache::GetSpriteAtlas(std::string_view path) const {
    const auto found = _atlasByPath.find(path);
    return found == _atlasByPath.end() ? nullptr : found->second.get();
}

std::vector<const SpriteAtlas*> SpriteCache::GetSpriteAtlasesBelow(std::string_view path) const {
    std::vector<const SpriteAtlas*> atlases;
    // The slash keeps "ui/icons" from matching "ui/iconsLarge".
    const std::string folder = std::string(path) + "/";
    for (const auto& [atlasPath, atlas] : _atlasByPath) {
        if (atlasPath == path || atlasPath.starts_with(folder))
            atlases.push_back(atlas.get());
    }
    std::ranges::sort(atlases, {}, &SpriteAtlas::path);
    return atlases;
}

const SpriteAtlas& SpriteCache::Add(SpriteAtlas atlas) {
    std::ranges::sort(atlas.sprites, {}, &Sprite::name);
    // The entry is looked up before the atlas and its path are moved away. An atlas with the same
    // path replaces the former one, which invalidates pointers to that.
    auto& place = _atlasByPath[atlas.path];
    place = std::make_unique<SpriteAtlas>(std::move(atlas));
    return *place;
}

} // namespace warren
