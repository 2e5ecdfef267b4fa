/*
 * Loads the animations and sprites of entities by name, one skin at a time, and answers lookups in
 * them. Load() reads the config and hands it to LoadAnimations(), which fills one entry per
 * entity: its skins share the layers and animations, but each has its own sprites. The lookups
 * load nothing themselves, so Load() has to come first. Failed pairs of entity and skin are
 * remembered until UnloadAll(), so that their files aren't read again and again.
 */
#include "presentation/sprites/SpriteAnimationCache.h"

#include "core/Logger.h"
#include "engine/sprites/SpriteAnimationFile.h"

#include <utility>

namespace warren {

void SpriteAnimationCache::UnloadAll() {
    // Whoever plays an animation shares ownership of it, and the sprites belong to the atlases of
    // the SpriteCache, so clearing the map takes neither away. Forgetting the failures lets them
    // be tried again, but problems already reported stay silent.
    _entityAnimationDataByName.clear();
    _failed.clear();
}

bool SpriteAnimationCache::IsLoaded(std::string_view entityName, std::string_view skin) const {
    const auto data = _entityAnimationDataByName.find(entityName);
    return data != _entityAnimationDataByName.end() && data->second.spriteByNameBySkin.contains(skin);
}

void SpriteAnimationCache::Load(std::string_view entityName, std::string_view skin) {
    if (_failed.contains(std::string(entityName) + "/" + std::string(skin)))
        return;
    const auto config = SpriteAnimationFile::Load(entityName);
    if (config)
        LoadAnimations(*config, skin);
    else
        ReportOnce(config.Error());
    // Judged by the outcome, which covers an unreadable config, a missing skin, and a config whose
    // own entityName differs from the name requested, because the data is filed under the former.
    if (!IsLoaded(entityName, skin))
        _failed.insert(std::string(entityName) + "/" + std::string(skin));
}

void SpriteAnimationCache::LoadAnimations(const SpriteAnimationConfig& config, std::string_view skin) {
    const auto paths = config.spriteSheetResourcePathsBySkin.find(skin);
    if (paths == config.spriteSheetResourcePathsBySkin.end()) {
        ReportOnce(config.entityName + " has no skin " + std::string(skin));
        return;
    }
    EntityAnimationData& data = _entityAnimationDataByName[config.entityName];
    data.layers = config.animationLayers;
    // Loading a second skin puts new objects in place of the shared animations. Animators keep the
    // old ones through their shared_ptr.
    for (const SpriteAnimation& animation : config.animations)
        data.animationByName[animation.name] = std::make_shared<const SpriteAnimation>(animation);
    SpriteByName sprites;
    for (const std::string& path : paths->second) {
        const SpriteAtlas* sheet = _sprites.GetSpriteAtlas(path);
        if (!sheet) {
            ReportOnce("there are no pictures in " + path);
            // The skin still counts as loaded without this sheet. Its sprites are then reported
            // one by one when they are requested.
            continue;
        }
        // If two sheets have a sprite of the same name, the later sheet wins.
        for (const Sprite& sprite : sheet->sprites)
            sprites[sprite.name] = &sprite;
    }
    data.spriteByNameBySkin[std::string(skin)] = std::move(sprites);
}

std::shared_ptr<const SpriteAnimation> SpriteAnimationCache::GetAnimation(std::string_view entityName,
                                                                          std::string_view animationName,
                                                                          std::string_view skin) const {
    if (!IsLoaded(entityName, skin))
        return nullptr;
    const auto& animations = _entityAnimationDataByName.find(entityName)->second.animationByName;
    const auto animation = animations.find(animationName);
    return animation == animations.end() ? nullptr : animation->second;
}

std::vector<SpriteAnimationLayer> SpriteAnimationCache::GetLayers(std::string_view entityName) const {
    const auto data = _entityAnimationDataByName.find(entityName);
    return data == _entityAnimationDataByName.end() ? std::vector<SpriteAnimationLayer>() : data->second.layers;
}

const Sprite* SpriteAnimationCache::GetSpriteFrame(std::string_view entityName, std::string_view frameName,
                                                   std::string_view skin) {
    if (IsLoaded(entityName, skin)) {
        const auto& sprites = _entityAnimationDataByName.find(entityName)->second.spriteByNameBySkin.find(skin)->second;
        const auto sprite = sprites.find(frameName);
        if (sprite != sprites.end())
            return sprite->second;
    }
    ReportOnce(std::string(entityName) + " has no picture " + std::string(frameName) + " in the skin " +
               std::string(skin));
    return nullptr;
}

// Logs each problem once, because a missing sprite is requested in every frame.
void SpriteAnimationCache::ReportOnce(std::string problem) {
    // The text has been moved into the set, so it is logged from there.
    const auto [added, isNew] = _reported.insert(std::move(problem));
    if (isNew)
        LogError(*this, *added);
}

} // namespace warren
