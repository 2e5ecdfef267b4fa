/*
 * Holds a picture in memory and makes an OpenGL texture of it on request. The constructor for
 * pictures only shrinks them, and Upload creates the texture once. The other constructor creates
 * one without pixels at once, so it needs a current OpenGL context.
 */
#include "engine/graphics/Texture.h"

#include <epoxy/gl.h>

#include <utility>

namespace warren {

Texture::Texture(Image pixels) : _pixels(std::move(pixels)) {
    while (_pixels.width > MostPixels || _pixels.height > MostPixels)
        _pixels = Halve(_pixels);
}

Texture::Texture(int width, int height) {
    Create(width, height, nullptr);
    // OpenGL's default filter reads mipmaps; without them the texture would count as incomplete.
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
}

Texture::~Texture() {
    if (_name)
        glDeleteTextures(1, &_name);
}

void Texture::Upload() {
    if (_name)
        return;
    Create(_pixels.width, _pixels.height, _pixels.pixels.data());
    // Works on the texture that Create has left bound. The mipmaps are made from the pixels it has
    // just uploaded.
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MIN_FILTER, GL_LINEAR_MIPMAP_LINEAR);
    glGenerateMipmap(GL_TEXTURE_2D_ARRAY);
}

// Creates an array texture with one layer. The shared pages are an array texture, too, so one shader can draw both.
void Texture::Create(int width, int height, const void* pixels) {
    glGenTextures(1, &_name);
    glBindTexture(GL_TEXTURE_2D_ARRAY, _name);
    glTexImage3D(GL_TEXTURE_2D_ARRAY, 0, GL_RGBA8, width, height, 1, 0, GL_RGBA, GL_UNSIGNED_BYTE, pixels);
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
}

} // namespace warren
