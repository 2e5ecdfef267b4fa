/*
 * Wraps an image in a texture of its own and sizes the sprite by pixels per unit: 32 pixels at 16
 * per unit become 2 units, from -1 to 1.
 */
#include "engine/graphics/Sprite.h"

#include "engine/graphics/Texture.h"

#include <utility>

namespace warren {

Sprite MakeSprite(std::string name, const Image& pixels, float pixelsPerUnit) {
    const float width = static_cast<float>(pixels.width) / pixelsPerUnit;
    const float height = static_cast<float>(pixels.height) / pixelsPerUnit;
    const auto texture = std::make_shared<Texture>(pixels);
    const Texels texels = {0, 0, 0, static_cast<uint16_t>(texture->Pixels().width),
                           static_cast<uint16_t>(texture->Pixels().height)};
    return {std::move(name), texels, {-width / 2, -height / 2, width, height}, texture};
}

} // namespace warren
