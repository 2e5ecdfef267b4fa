/*
 * Copies the pixels that a sprite covers out of its own texture or a shared page, and judges from
 * such a copy how much of the sprite is visible.
 */
#include "engine/graphics/SpriteExtensions.h"

#include "engine/graphics/Texture.h"
#include "engine/graphics/TexturePages.h"

#include <algorithm>

namespace warren::SpriteExtensions {

Image GetPixels(const Sprite& sprite, const TexturePages& pages) {
    const Texels& texels = sprite.texels;
    Image pixels(texels.right - texels.left, texels.bottom - texels.top);
    if (pixels.width == 0)
        return pixels;
    const ImageView page = sprite.texture ? sprite.texture->Pixels() : pages.Page(texels.page);
    for (int y = 0; y < pixels.height; ++y)
        std::copy_n(&page.At(texels.left, texels.top + y), pixels.width, &pixels.At(0, y));
    return pixels;
}

bool IsTransparent(const Sprite& sprite, const TexturePages& pages, float threshold) {
    const Image image = GetPixels(sprite, pages);
    const auto visible = std::ranges::count_if(image.pixels, [](Pixel pixel) { return pixel.a != 0; });
    // Answers first for a sprite without pixels, which would divide 0 by 0. 25 visible pixels of
    // 100 pass a threshold of 0.25.
    return visible == 0 || static_cast<float>(visible) / static_cast<float>(image.pixels.size()) <= threshold;
}

} // namespace warren::SpriteExtensions
