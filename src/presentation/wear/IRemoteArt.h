#pragma once

#include "engine/RecordFwd.h"
#include "presentation/SortingLayer.h"

#include <functional>
#include <optional>
#include <string>
#include <string_view>

namespace warren {

struct SpriteAtlas;

// The particles of an item that a character wears.
struct RingEffect {
    std::string particles;
    std::string boneToFollow = "body";
    int sortFudge = 0;                                 // drawn behind the wearer if negative
    std::optional<SortingLayer> sortingLayerName = {}; // if empty, the particles use the wearer's layer
    bool useStaticSortingOrder = false;                // keeps its drawing order when the wearer moves north or south
    std::string audioClip = {};
};

// Loads the art of items that players wear. Most of it isn't part of the program. Each callback is called exactly once,
// immediately or in a later frame. It gets nothing if the art doesn't exist or can't be loaded.
class IRemoteArt {
public:
    virtual ~IRemoteArt() = default;

    // The atlas is never moved or deleted.
    virtual void LoadPictures(std::string_view name, std::function<void(const SpriteAtlas*)> onLoaded) = 0;
    virtual void LoadEffect(std::string_view name, std::function<void(const std::optional<RingEffect>&)> onLoaded) = 0;
};

} // namespace warren
