/*
 * Converts baked entities into the configuration files of their sprite animations. For each
 * entity, it translates the names of the sorting layers, converts the animations, adds the sprite
 * sheets of the skins and writes the result. The first failure ends the work, and files written
 * before it remain.
 */
#include "SpriteAnimations.h"

#include "engine/Files.h"
#include "engine/sprites/SpriteAnimationFile.h"
#include "presentation/SortingLayer.h"

#include <algorithm>

namespace warren {

namespace {

// The names that an entity may use for its layers. Any other name is a failure, so a new sorting
// layer needs an entry here before entities can use it.
constexpr std::pair<std::string_view, SortingLayer> Layers[] = {
    {"Depth", SortingLayer::Depth},     {"WaterSurface", SortingLayer::WaterSurface},
    {"Terrain", SortingLayer::Terrain}, {"Bottom", SortingLayer::Bottom},
    {"Middle", SortingLayer::Middle},   {"Top", SortingLayer::Top},
};

SpriteAnimation ToSpriteAnimation(const BakedAnimation& baked) {
    SpriteAnimation animation;
    animation.name = baked.name;
    animation.timePerFrame = baked.secondsPerFrame;
    // The position of a layer in the baked animation becomes its key.
    for (size_t i = 0; i < baked.framesByLayer.size(); ++i)
        animation.frameSpriteNamesByLayerIndex[static_cast<int32_t>(i)] = baked.framesByLayer[i];
    // Must follow the loop above, because it counts the frames of the layer that has the most.
    // With 6 frames of 0.1 seconds, the animation lasts 0.6 seconds, even if other layers have
    // fewer frames.
    animation.framesCount = animation.GetMaxLayerFramesCount();
    animation.duration = baked.secondsPerFrame * static_cast<float>(animation.framesCount);
    return animation;
}

} // namespace

std::optional<Failure> WriteSpriteAnimations(const BakedEntities& entities, const std::filesystem::path& content) {
    for (const BakedEntity& entity : entities) {
        SpriteAnimationConfig config;
        config.entityName = entity.name;
        for (const std::string& name : entity.sortingLayers) {
            const auto* layer = std::ranges::find(Layers, name, &std::pair<std::string_view, SortingLayer>::first);
            if (layer == std::end(Layers))
                return Failure{entity.name + " has a layer in " + name + ", where nothing is drawn"};
            config.animationLayers.push_back({static_cast<int32_t>(layer->second)});
        }
        std::ranges::transform(entity.animations, std::back_inserter(config.animations), ToSpriteAnimation);
        config.spriteSheetResourcePathsBySkin = {entity.sheetsBySkin.begin(), entity.sheetsBySkin.end()};

        const auto file = content / SpriteAnimationFile::AnimationConfigResourcePath(entity.name);
        if (const std::error_code error = Files::Write(file, SpriteAnimationFile::Write(config)))
            return Failure{file.string() + ": " + error.message()};
    }
    return std::nullopt;
}

} // namespace warren
