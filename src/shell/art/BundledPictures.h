#pragma once

#include "engine/Result.h"
#include "engine/graphics/SpriteCache.h"

namespace warren {

struct BundledAsset;

// Reads the sprites of a skin from a bundle. Format of `rabbit_sunny_Atlas.json`:
//
//     {"pixelsPerTile": 128,
//      "pictures": {"front_hat": {"file": "front_hat.png", "pivot": [62, 94]}}}
//
// The pivot is in pixels from the upper left corner. All sprites are placed on one texture. Slow, so call it on a
// worker thread.
Result<SpriteAtlas> ReadBundledPictures(const BundledAsset& asset);

} // namespace warren
