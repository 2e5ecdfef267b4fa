#pragma once

#include "engine/TextMap.h"
#include "engine/graphics/Sprite.h"
#include "engine/graphics/TexturePages.h"

#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace warren {

// The sprites of one folder of the art.
struct SpriteAtlas {
    std::string path;
    std::vector<Sprite> sprites; // sorted by name

    // Null if there is no such sprite.
    const Sprite* Find(std::string_view name) const;
};

// All sprites by folder and name. Pointers that it returns stay valid.
class SpriteCache {
public:
    // Loads the sprites that the build has generated from the art.
    static Result<std::unique_ptr<SpriteCache>> Load();

    // Creates an empty cache.
    SpriteCache() : SpriteCache(std::make_unique<TexturePages>()) {}

    TexturePages& Pages() { return *_pages; }

    // Null if there is no such folder.
    const SpriteAtlas* GetSpriteAtlas(std::string_view path) const;
    static const Sprite* GetSpriteFromAtlas(const SpriteAtlas* atlas, std::string_view name) {
        return atlas ? atlas->Find(name) : nullptr;
    }
    const Sprite* Find(std::string_view path, std::string_view name) const {
        return GetSpriteFromAtlas(GetSpriteAtlas(path), name);
    }

    // The sprites of this folder and its subfolders, sorted by path.
    std::vector<const SpriteAtlas*> GetSpriteAtlasesBelow(std::string_view path) const;

    // Adds sprites at run time. Replaces the atlas of the same path, which must not be in use any more.
    const SpriteAtlas& Add(SpriteAtlas atlas);

private:
    explicit SpriteCache(std::unique_ptr<TexturePages> pages) : _pages(std::move(pages)) {}

    std::unique_ptr<TexturePages> _pages;
    TextMap<std::unique_ptr<SpriteAtlas>> _atlasByPath;
};

} // namespace warren
