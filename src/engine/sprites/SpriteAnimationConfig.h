#pragma once

#include "engine/Vector.h"

#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace warren {

// A flip-book: what each layer shows in each frame.
struct SpriteAnimation {
    // Stands for a frame in which a layer shows nothing.
    static constexpr std::string_view EmptyFrameSpriteName = "-";

    using OffsetBySpriteName = std::map<std::string, Vector2, std::less<>>; // in pixels

    std::string name;
    float duration = 0; // in seconds
    int32_t framesCount = 0;
    std::map<int32_t, std::vector<std::string>> frameSpriteNamesByLayerIndex; // not all need the same length
    std::map<std::string, OffsetBySpriteName, std::less<>> offsetBySpriteNameBySkinName;
    OffsetBySpriteName offsetBySpriteName; // for all other skins
    float timePerFrame = 0;

    // Of the longest layer.
    int GetMaxLayerFramesCount() const;

    bool operator==(const SpriteAnimation&) const = default;
};

struct SpriteAnimationLayer {
    int32_t sortingLayerID = 0;

    bool operator==(const SpriteAnimationLayer&) const = default;
};

// All flip-books of an entity, as they are stored.
struct SpriteAnimationConfig {
    std::string entityName;
    std::vector<SpriteAnimationLayer> animationLayers; // from the back
    std::vector<SpriteAnimation> animations;
    std::map<std::string, std::vector<std::string>, std::less<>> spriteSheetResourcePathsBySkin;

    bool operator==(const SpriteAnimationConfig&) const = default;
};

} // namespace warren
