#pragma once

#include "engine/graphics/Image.h"

#include <cstdint>

namespace warren {

// A picture that shares its texture with no other: one that came from outside, or is drawn at run time. It goes when
// the last sprite of it does, so whoever shows it need not clean up. Each costs a draw call of its own.
class Texture {
public:
    // What is larger than a texture can be is halved until it fits.
    static constexpr int MostPixels = 4000;

    // It goes to the graphics card when it is first drawn.
    explicit Texture(Image pixels);
    Texture(const Texture&) = delete;
    Texture& operator=(const Texture&) = delete;
    ~Texture();

    // Empty for one that is drawn into.
    const Image& Pixels() const { return _pixels; }

private:
    friend class Renderer;
    friend class RenderTexture;

    Texture(int width, int height);
    void Create(int width, int height, const void* pixels);
    void Upload();

    Image _pixels;
    uint32_t _name = 0; // for OpenGL; 0 before it is there
};

} // namespace warren
