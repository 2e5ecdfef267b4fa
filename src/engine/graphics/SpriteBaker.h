#pragma once

#include "engine/Vector.h"
#include "engine/graphics/Image.h"
#include "engine/graphics/Sprite.h"

namespace warren {

class TexturePages;

// Paints one picture onto another, whose shape acts as a stencil: only opaque pixels are painted, and only on opaque
// ones.
namespace SpriteBaker {

// The offset leads from the lower left corner of the destination to that of the source, in pixels, y growing upwards.
Image BakeTexture(const Image& source, const Image& destination, Vector2 offset);

// The two as they stand in the world. The result, "BakedSprite", has its pivot in its upper left corner.
Sprite BakeSprite(const Sprite& source, Vector2 sourcePosition, const Sprite& destination, Vector2 destinationPosition,
                  const TexturePages& pages);

} // namespace SpriteBaker

} // namespace warren
