/*
 * Lays a source picture over a copy of a destination picture. BakeSprite() turns two world
 * positions into a pixel offset between the lower left corners, has BakeTexture() combine the
 * pixels, and wraps the result in a new sprite. Neither input is changed.
 */
#include "engine/graphics/SpriteBaker.h"

#include "engine/StableMath.h"
#include "engine/graphics/SpriteExtensions.h"
#include "engine/graphics/TexturePages.h"

#include <algorithm>

namespace warren::SpriteBaker {

Image BakeTexture(const Image& source, const Image& destination, Vector2 offset) {
    const int left = StableMath::ToInt(StableMath::RoundHalfToEven(offset.x));
    const int bottom = StableMath::ToInt(StableMath::RoundHalfToEven(offset.y));
    // Rows count from the top, but the offset from the bottom: a destination 10 high, a source 4
    // high and an offset of 1 give top = 5, which leaves one row below.
    const int top = destination.height - bottom - source.height;

    Image baked = destination;
    for (int y = std::max(0, top); y < std::min(baked.height, top + source.height); ++y) {
        for (int x = std::max(0, left); x < std::min(baked.width, left + source.width); ++x) {
            const Pixel& pixel = source.At(x - left, y - top);
            if (pixel.a == 255 && baked.At(x, y).a == 255)
                baked.At(x, y) = pixel;
        }
    }
    return baked;
}

Sprite BakeSprite(const Sprite& source, Vector2 sourcePosition, const Sprite& destination, Vector2 destinationPosition,
                  const TexturePages& pages) {
    const Image destinationPixels = SpriteExtensions::GetPixels(destination, pages);
    const Rect& bounds = destination.bounds;
    const Vector2 way = sourcePosition + Vector2{source.bounds.x, source.bounds.y} -
                        (destinationPosition + Vector2{bounds.x, bounds.y});
    // MakeSprite() divides by this, so an empty destination gets 1 instead of 0.
    const float pixelsPerUnit =
        destinationPixels.width > 0 ? static_cast<float>(destinationPixels.width) / bounds.width : 1;
    Sprite baked = MakeSprite(
        "BakedSprite", BakeTexture(SpriteExtensions::GetPixels(source, pages), destinationPixels, way * pixelsPerUnit),
        pixelsPerUnit);
    baked.bounds = {0, -bounds.height, bounds.width, bounds.height};
    return baked;
}

} // namespace warren::SpriteBaker
