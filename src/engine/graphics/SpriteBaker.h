#pragma once

#include "engine/Vector.h"
#include "engine/graphics/Image.h"
#include "engine/graphics/Sprite.h"

namespace warren {

class TexturePages;

// Paints one picture onto another. Only opaque pixels are painted, and only onto opaque pixels.
namespace SpriteBaker {

// `offset` leads from the lower left corner of the destination to that of the source, in pixels. y grows upwards.
Image BakeTexture(const Image& source, const Image& destination, Vector2 offset);

// Paints the source onto the destination at their world positions. The pivot of the returned sprite is in its upper
// left corner.
Sprite BakeSprite(const Sprite& source, Vector2 sourcePosition, const Sprite& destination, Vector2 destinationPosition,
                  const TexturePages& pages);

} // namespace SpriteBaker

} // namespace warren
