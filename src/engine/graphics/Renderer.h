#pragma once

#include "engine/Result.h"
#include "engine/graphics/DrawList.h"
#include "engine/graphics/Image.h"
#include "engine/graphics/Texture.h"

#include <memory>

namespace warren {

class TexturePages;

// The part of the world that is drawn, in tiles.
struct View {
    Vector2 center;
    float halfHeight = 5;
    float aspect = 1; // width divided by height

    friend bool operator==(const View&, const View&) = default;
};

// Sprites that seldom change, stored in the graphics card's memory.
class DrawBuffer {
public:
    DrawBuffer();
    DrawBuffer(const DrawBuffer&) = delete;
    DrawBuffer& operator=(const DrawBuffer&) = delete;
    ~DrawBuffer();

    // Replaces the content. The list may only contain shapes, and sprites of the shared texture pages.
    void Fill(DrawList& list);

private:
    friend class Renderer;

    uint32_t _vertexArray = 0;
    uint32_t _vertices = 0;
    int _quadCount = 0;
};

// An off-screen image that can be drawn into, and then be shown as a sprite or read back.
class RenderTexture {
public:
    RenderTexture(int width, int height);
    RenderTexture(const RenderTexture&) = delete;
    RenderTexture& operator=(const RenderTexture&) = delete;
    ~RenderTexture();

    int Width() const { return _width; }
    int Height() const { return _height; }
    Image Read() const;

    // A sprite that always shows the texture's current content, stretched to `bounds`. It stays valid after this object
    // is destroyed.
    Sprite AsSprite(Rect bounds) const;

private:
    friend class Renderer;

    int _width;
    int _height;
    std::shared_ptr<Texture> _texture;
    uint32_t _framebuffer = 0;
};

// Draws lists with OpenGL. An OpenGL context must be current during the lifetime of Renderer, DrawBuffer and
// RenderTexture.
class Renderer {
public:
    // Pictures may be added to `pages` at any time. Each Draw() first uploads the new ones.
    static Result<std::unique_ptr<Renderer>> Create(TexturePages& pages);
    ~Renderer();

    // Set this while the window isn't visible: drawing functions then do nothing.
    bool isIdle = false;

    // Selects where to draw from now on: a texture, or the window if null. Only the window needs the size.
    void SetTarget(const RenderTexture* target, int windowWidth = 0, int windowHeight = 0);
    int TargetHeight() const { return _targetHeight; }
    void Clear(Color color);
    void Draw(DrawList& list, const View& view);

    // Fills the target with the texture. Saturation: -100 is grey, 0 unchanged, 100 twice as saturated.
    void DrawWhole(const RenderTexture& texture, float saturation = 0);

    // The number of draw calls since this function was last called.
    int TakeDrawCallCount();

private:
    explicit Renderer(TexturePages& pages);

    void UploadPages();
    void UploadChanges();
    void UploadPart(const Texels& texels);
    void ReserveQuads(size_t count);
    void Flush();
    void Use(Texture* texture);
    void DrawQuads(uint32_t vertexArray, int count);

    TexturePages& _pages;
    uint32_t _program = 0;
    uint32_t _wholeProgram = 0;
    int32_t _viewUniform = 0;
    int32_t _saturationUniform = 0;
    uint32_t _emptyVertexArray = 0;
    uint32_t _texture = 0;
    int _texturePageCount = 0;
    uint32_t _indices = 0;
    size_t _indexedQuads = 0;
    std::unique_ptr<DrawBuffer> _stream;
    std::vector<DrawVertex> _pending;
    Texture* _used = nullptr; // texture of the pending vertices; null for the shared pages
    int _drawCallCount = 0;
    int _targetHeight = 0;
};

} // namespace warren
