#pragma once

#include "engine/Result.h"
#include "engine/graphics/DrawList.h"
#include "engine/graphics/Image.h"
#include "engine/graphics/Texture.h"

#include <memory>

namespace warren {

class TexturePages;

// The part of the world that fills a picture.
struct View {
    Vector2 center;
    float halfHeight = 5;
    float aspect = 1; // width by height

    friend bool operator==(const View&, const View&) = default;
};

// Pictures that seldom change, kept by the graphics card.
class DrawBuffer {
public:
    DrawBuffer();
    DrawBuffer(const DrawBuffer&) = delete;
    DrawBuffer& operator=(const DrawBuffer&) = delete;
    ~DrawBuffer();

    // Replaces what is kept. The list must hold no buffers itself, and only pictures of the shared pages.
    void Fill(DrawList& list);

private:
    friend class Renderer;

    uint32_t _vertexArray = 0;
    uint32_t _vertices = 0;
    int _quadCount = 0;
};

// A picture that is drawn into, to be shown as a whole or read.
class RenderTexture {
public:
    RenderTexture(int width, int height);
    RenderTexture(const RenderTexture&) = delete;
    RenderTexture& operator=(const RenderTexture&) = delete;
    ~RenderTexture();

    int Width() const { return _width; }
    int Height() const { return _height; }
    Image Read() const;

    // What is in it when that is drawn, from edge to edge of the bounds. It may outlive this.
    Sprite AsSprite(Rect bounds) const;

private:
    friend class Renderer;

    int _width;
    int _height;
    std::shared_ptr<Texture> _texture;
    uint32_t _framebuffer = 0;
};

// Draws lists with OpenGL. There must be a current context as long as it or anything above lives.
class Renderer {
public:
    // `pages` may gain pictures at any time; they are there with the next draw.
    static Result<std::unique_ptr<Renderer>> Create(TexturePages& pages);
    ~Renderer();

    // Nothing is drawn while nobody looks, though everybody hands in what he would show.
    bool isIdle = false;

    // Everything that follows goes there: into a texture, or with null to the window.
    void SetTarget(const RenderTexture* target, int windowWidth = 0, int windowHeight = 0);
    int TargetHeight() const { return _targetHeight; }
    void Clear(Color color);
    void Draw(DrawList& list, const View& view);

    // Fills the target with the picture. A saturation of -100 is grey, 0 as it is, 100 twice as colourful.
    void DrawWhole(const RenderTexture& texture, float saturation = 0);

    // Since the last call.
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
    Texture* _used = nullptr; // by what is pending; null: the shared pages
    int _drawCallCount = 0;
    int _targetHeight = 0;
};

} // namespace warren
