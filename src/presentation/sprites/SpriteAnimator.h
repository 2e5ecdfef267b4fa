#pragma once

#include "core/FrameSequence.h"
#include "engine/graphics/DrawList.h"
#include "engine/sprites/SpriteAnimationConfig.h"
#include "presentation/SortingLayer.h"

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace warren {

class SpriteAnimationCache;

// Plays the sprite animations of one kind of entity. They consist of several layers.
class SpriteAnimator {
public:
    struct AnimationState : FrameSequence {
        std::shared_ptr<const SpriteAnimation> animation;
    };

    struct Layer {
        int32_t sortingLayerID = 0;
        const Sprite* sprite = nullptr; // null if nothing is shown
        Vector2 offset;                 // in tiles
        bool isActive = true;
        bool isStill = true; // whether all frames of the animation are the same
    };

    std::string entityName;
    std::string skin = "default";
    std::optional<AnimationState> state;
    std::vector<Layer> layers; // from back to front

    SpriteAnimator() = default;
    SpriteAnimator(SpriteAnimationCache& cache, std::string_view entity) : entityName(entity), _cache(&cache) {}

    // Keeps the current frame of the animation.
    void SetSkin(std::string_view name);

    // Returns false and changes nothing if there is no such animation. Doesn't call `onComplete` of the previous
    // animation.
    bool SetAnimation(std::string_view name, bool loop, float animationTime = 0, std::function<void()> onComplete = {});

    // Null if there is no such animation.
    std::shared_ptr<const SpriteAnimation> GetAnimation(std::string_view name);

    // After the end of the animation, shows the last frame. A layer with fewer frames shows the frame
    // `defaultFrameIndex`, or keeps its sprite if that is empty.
    void SetAnimationTime(float animationTime, std::optional<int> defaultFrameIndex = {});
    void SetTimeScale(float timeScale);

    // Call this once per drawn frame. It never skips a sprite, even if many seconds have passed.
    void Update(float seconds);

    // Draws each layer in its own sorting layer. `onTerrain` is the order within the Terrain layer. In other layers,
    // entities further south are drawn in front.
    void Draw(DrawList& list, Vector2 center, StaticSortingOrder onTerrain, Color color = White) const;
    void DrawLayer(size_t index, DrawList& list, Vector2 center, StaticSortingOrder onTerrain,
                   Color color = White) const;

private:
    void LoadAnimationsIfNeeded();
    void SetLayerSprites(std::optional<int> defaultFrameIndex = {});

    SpriteAnimationCache* _cache = nullptr;
};

} // namespace warren
