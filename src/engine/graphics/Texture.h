#pragma once

#include "engine/graphics/Image.h"

#include <cstdint>

namespace warren {

// A picture with its own texture, for pictures that are downloaded or drawn at run time. Sprites share the ownership,
// so the texture is freed with the last of its sprites. Each texture costs an extra draw call.
class Texture {
public:
    // In pixels per side. Larger pictures are halved until they fit.
    static constexpr int MostPixels = 4000;

    // The pixels are uploaded to the graphics card when the texture is first drawn.
    explicit Texture(Image pixels);
    Texture(const Texture&) = delete;
    Texture& operator=(const Texture&) = delete;
    ~Texture();

    // Empty for the texture of a RenderTexture.
    const Image& Pixels() const { return _pixels; }

private:
    friend class Renderer;
    friend class RenderTexture;

    Texture(int width, int height);
    void Create(int width, int height, const void* pixels);
    void Upload();

    Image _pixels;
    uint32_t _name = 0; // OpenGL's name for the texture; 0 until it is created
};

} // namespace warren
