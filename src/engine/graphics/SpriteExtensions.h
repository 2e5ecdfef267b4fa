#pragma once

#include "engine/graphics/Image.h"

namespace warren {

struct Sprite;
class TexturePages;

namespace SpriteExtensions {

// Without the empty rim.
Image GetPixels(const Sprite& sprite, const TexturePages& pages);

// Whether at most this share of its pixels, from 0 to 1, shows anything. The empty rim doesn't count.
bool IsTransparent(const Sprite& sprite, const TexturePages& pages, float threshold);

} // namespace SpriteExtensions

} // namespace warren
