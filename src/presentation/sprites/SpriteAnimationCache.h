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

// The flip-books of all kinds of entities, shared by whoever plays them, and their pictures skin by skin. What is asked
// for comes from the content when it is first needed.
class SpriteAnimationCache {
public:
    explicit SpriteAnimationCache(const SpriteCache& sprites) : _sprites(sprites) {}

    // Drops all animations until they are needed again. Those that play go on.
    void UnloadAll();

    bool IsLoaded(std::string_view entityName, std::string_view skin) const;

    // What can't be loaded is reported once and stays missing.
    void Load(std::string_view entityName, std::string_view skin);

    // None for a skin that is not loaded.
    std::shared_ptr<const SpriteAnimation> GetAnimation(std::string_view entityName, std::string_view animationName,
                                                        std::string_view skin) const;

    // From the back; empty before the entity is loaded.
    std::vector<SpriteAnimationLayer> GetLayers(std::string_view entityName) const;

    // Null for a picture that is missing, which is reported once.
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
