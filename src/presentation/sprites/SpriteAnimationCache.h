#pragma once

#include "engine/TextMap.h"
#include "engine/graphics/SpriteCache.h"
#include "engine/sprites/SpriteAnimationConfig.h"

#include <map>
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <vector>

namespace warren {

// The sprite animations of all kinds of entities, and their sprites for each skin. Loads them from
// the content on first use.
class SpriteAnimationCache {
public:
    explicit SpriteAnimationCache(const SpriteCache& sprites) : _sprites(sprites) {}

    // Unloads all animations until they are needed again. Those that are playing continue.
    void UnloadAll();

    bool IsLoaded(std::string_view entityName, std::string_view skin) const;

    // If this fails, the problem is logged once, and later calls do nothing.
    void Load(std::string_view entityName, std::string_view skin);

    // Null if there is no such animation, or if the skin isn't loaded.
    std::shared_ptr<const SpriteAnimation> GetAnimation(std::string_view entityName, std::string_view animationName,
                                                        std::string_view skin) const;

    // The layers of the entity's animations, from back to front. Empty if the entity isn't loaded.
    std::vector<SpriteAnimationLayer> GetLayers(std::string_view entityName) const;

    // Null if the sprite is missing, which is logged once.
    const Sprite* GetSpriteFrame(std::string_view entityName, std::string_view frameName, std::string_view skin);

    void LoadAnimations(const SpriteAnimationConfig& config, std::string_view skin);

private:
    using SpriteByName = TextMap<const Sprite*>;

    struct EntityAnimationData {
        std::vector<SpriteAnimationLayer> layers;
        std::map<std::string, std::shared_ptr<const SpriteAnimation>, std::less<>> animationByName;
        std::map<std::string, SpriteByName, std::less<>> spriteByNameBySkin;
    };

    void ReportOnce(std::string problem);

    const SpriteCache& _sprites;
    std::map<std::string, EntityAnimationData, std::less<>> _entityAnimationDataByName;
    std::set<std::string> _failed;
    std::set<std::string> _reported;
};

} // namespace warren
