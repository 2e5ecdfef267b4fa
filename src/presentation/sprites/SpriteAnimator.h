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

// Plays the flip-books of one kind of entity, layer over layer.
class SpriteAnimator {
public:
    struct AnimationState : FrameSequence {
        std::shared_ptr<const SpriteAnimation> animation;
    };

    struct Layer {
        int32_t sortingLayerID = 0;
        const Sprite* sprite = nullptr; // null when it shows nothing
        Vector2 offset;                 // in tiles
        bool isActive = true;
        bool isStill = true; // shows the same throughout the animation
    };

    std::string entityName;
    std::string skin = "default";
    std::optional<AnimationState> state;
    std::vector<Layer> layers; // from the back

    SpriteAnimator() = default;
    SpriteAnimator(SpriteAnimationCache& cache, std::string_view entity) : entityName(entity), _cache(&cache) {}

    // Shows the present frame in another skin.
    void SetSkin(std::string_view name);

    // False for an unknown animation, which changes nothing. The one before it is dropped without being completed.
    bool SetAnimation(std::string_view name, bool loop, float animationTime = 0, std::function<void()> onComplete = {});

    // Null when there is none.
    std::shared_ptr<const SpriteAnimation> GetAnimation(std::string_view name);

    // A time beyond the end shows the last frame. A layer without that frame keeps its picture, or shows the default.
    void SetAnimationTime(float animationTime, std::optional<int> defaultFrameIndex = {});
    void SetTimeScale(float timeScale);

    // Every drawn frame; never passes over a picture.
    void Update(float seconds);

    // Each layer lies in its sorting layer: on the terrain in the given order, elsewhere by how far south it is.
    void Draw(DrawList& list, Vector2 center, StaticSortingOrder onTerrain, Color color = White) const;
    void DrawLayer(size_t index, DrawList& list, Vector2 center, StaticSortingOrder onTerrain,
                   Color color = White) const;

private:
    void LoadAnimationsIfNeeded();
    void SetLayerSprites(std::optional<int> defaultFrameIndex = {});

    SpriteAnimationCache* _cache = nullptr;
};

} // namespace warren
