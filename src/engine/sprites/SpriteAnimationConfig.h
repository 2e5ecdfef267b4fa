#pragma once

#include "engine/Vector.h"

#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace warren {

// A frame-by-frame animation: which sprite each layer shows in each frame.
struct SpriteAnimation {
    // The name for frames in which a layer shows no sprite.
    static constexpr std::string_view EmptyFrameSpriteName = "-";

    using OffsetBySpriteName = std::map<std::string, Vector2, std::less<>>; // in pixels

    std::string name;
    float duration = 0; // in seconds
    int32_t framesCount = 0;
    std::map<int32_t, std::vector<std::string>> frameSpriteNamesByLayerIndex; // the layers may have different lengths
    std::map<std::string, OffsetBySpriteName, std::less<>> offsetBySpriteNameBySkinName;
    OffsetBySpriteName offsetBySpriteName; // for skins without an entry in offsetBySpriteNameBySkinName
    float timePerFrame = 0;

    // The number of frames of the longest layer.
    int GetMaxLayerFramesCount() const;

    bool operator==(const SpriteAnimation&) const = default;
};

struct SpriteAnimationLayer {
    int32_t sortingLayerID = 0;

    bool operator==(const SpriteAnimationLayer&) const = default;
};

// All sprite animations of an entity, as they are stored.
struct SpriteAnimationConfig {
    std::string entityName;
    std::vector<SpriteAnimationLayer> animationLayers; // from back to front
    std::vector<SpriteAnimation> animations;
    std::map<std::string, std::vector<std::string>, std::less<>> spriteSheetResourcePathsBySkin;

    bool operator==(const SpriteAnimationConfig&) const = default;
};

} // namespace warren
