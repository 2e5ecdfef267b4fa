#pragma once

#include "engine/graphics/Image.h"

namespace warren {

struct Sprite;
class TexturePages;

namespace SpriteExtensions {

// The sprite's pixels, without its transparent border.
Image GetPixels(const Sprite& sprite, const TexturePages& pages);

// Whether the share of visible pixels is at most `threshold`, from 0 to 1. Ignores the transparent border.
bool IsTransparent(const Sprite& sprite, const TexturePages& pages, float threshold);

} // namespace SpriteExtensions

} // namespace warren
