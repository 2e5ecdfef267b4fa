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

// The pictures of one folder of the art.
struct SpriteAtlas {
    std::string path;
    std::vector<Sprite> sprites; // by name

    // Null when there is none.
    const Sprite* Find(std::string_view name) const;
};

// All pictures by folder and name. What it gives stays where it is.
class SpriteCache {
public:
    // From what was baked at build time.
    static Result<std::unique_ptr<SpriteCache>> Load();

    // Without any picture.
    SpriteCache() : SpriteCache(std::make_unique<TexturePages>()) {}

    TexturePages& Pages() { return *_pages; }

    // Null when there is none.
    const SpriteAtlas* GetSpriteAtlas(std::string_view path) const;
    static const Sprite* GetSpriteFromAtlas(const SpriteAtlas* atlas, std::string_view name) {
        return atlas ? atlas->Find(name) : nullptr;
    }
    const Sprite* Find(std::string_view path, std::string_view name) const {
        return GetSpriteFromAtlas(GetSpriteAtlas(path), name);
    }

    // Every folder at or below the path, in alphabetical order.
    std::vector<const SpriteAtlas*> GetSpriteAtlasesBelow(std::string_view path) const;

    // For pictures that arrive at run time. Replaces the one of that path, which must not be in use any more.
    const SpriteAtlas& Add(SpriteAtlas atlas);

private:
    explicit SpriteCache(std::unique_ptr<TexturePages> pages) : _pages(std::move(pages)) {}

    std::unique_ptr<TexturePages> _pages;
    TextMap<std::unique_ptr<SpriteAtlas>> _atlasByPath;
};

} // namespace warren
