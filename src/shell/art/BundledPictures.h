#pragma once

#include "engine/Result.h"
#include "engine/graphics/SpriteCache.h"

namespace warren {

struct BundledAsset;

// The pictures of a skin as a bundle has them, `rabbit_sunny_Atlas.json`:
//
//     {"pixelsPerTile": 128,
//      "pictures": {"front_hat": {"file": "front_hat.png", "pivot": [62, 94]}}}
//
// A pivot counts pixels from the upper left corner. All lie on one texture. It takes a while, so it is done beside the
// game.
Result<SpriteAtlas> ReadBundledPictures(const BundledAsset& asset);

} // namespace warren
