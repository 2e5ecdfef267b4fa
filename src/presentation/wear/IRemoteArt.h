#pragma once

#include "engine/RecordFwd.h"
#include "presentation/SortingLayer.h"

#include <functional>
#include <optional>
#include <string>
#include <string_view>

namespace warren {

struct SpriteAtlas;

// The sparkle of an item that is worn.
struct RingEffect {
    std::string particles;
    std::string boneToFollow = "body";
    int sortFudge = 0;                                 // below 0 behind the wearer
    std::optional<SortingLayer> sortingLayerName = {}; // in a level; otherwise the wearer's
    bool useStaticSortingOrder = false;                // keeps its first place when the wearer moves north or south
    std::string audioClip = {};
};

// The art of what players wear. Most of it doesn't come with the program. Every request is answered exactly once, at
// once or in a later frame: with nothing when there is no such art or it can't be had.
class IRemoteArt {
public:
    virtual ~IRemoteArt() = default;

    // They stay where they are.
    virtual void LoadPictures(std::string_view name, std::function<void(const SpriteAtlas*)> onLoaded) = 0;
    virtual void LoadEffect(std::string_view name, std::function<void(const std::optional<RingEffect>&)> onLoaded) = 0;
};

} // namespace warren
