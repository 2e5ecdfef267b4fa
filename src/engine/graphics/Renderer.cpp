/*
 * Draws batches of quads with one shader program and finished pictures with another. Draw() walks
 * the sorted entries of a list and gathers their quads in _pending until the texture changes or a
 * stored DrawBuffer comes up; Flush() then sends them in a single call. All quads share one index
 * buffer, which grows on demand. The shared pages live in one array texture, which is brought up
 * to date before Draw() gathers anything. Blending expects colours that are premultiplied by
 * alpha.
 */
#include "engine/graphics/Renderer.h"

#include "engine/graphics/TexturePages.h"

#include <algorithm>
#include <cstddef>
#include <epoxy/gl.h>
#include <string>
#include <utility>

namespace warren {

namespace {

static_assert(DrawVertex::StepsPerTexel == 16, "the shader counts on it");
// Texel coordinates travel as 16-bit integers, in sixteenths of a texel, so even the far edge of
// the largest texture must fit.
static_assert(Texture::MostPixels * DrawVertex::StepsPerTexel <= UINT16_MAX);

// Texel coordinates arrive in sixteenths: on a page 256 texels wide, 2048 means texel 128 and
// becomes 0.5. The sampler is never assigned, so it reads texture unit 0.
constexpr const char* VertexShader = R"(
uniform highp sampler2DArray pages;
uniform vec4 view; // xy: offset, zw: scale
layout(location = 0) in vec2 position;
layout(location = 1) in vec2 texel;
layout(location = 2) in float page;
layout(location = 3) in vec4 color;
out vec3 place;
out vec4 tint;
void main() {
    gl_Position = vec4((position + view.xy) * view.zw, 0.0, 1.0);
    place = vec3(texel / (16.0 * vec2(textureSize(pages, 0).xy)), page);
    tint = color;
}
)";

constexpr const char* FragmentShader = R"(
uniform highp sampler2DArray pages;
in vec3 place;
in vec4 tint;
out vec4 pixel;
void main() {
    pixel = texture(pages, place) * tint;
}
)";

// Makes one triangle from the vertex number alone. Vertices 0, 1 and 2 lie at (-1, -1), (3, -1)
// and (-1, 3), so the triangle covers the whole target, and `place` runs from 0 to 1 across the
// visible part.
constexpr const char* WholeVertexShader = R"(
out vec2 place;
void main() {
    place = vec2(float((gl_VertexID & 1) * 2), float((gl_VertexID & 2)));
    gl_Position = vec4(place * 2.0 - 1.0, 0.0, 1.0);
}
)";

// At -100 the mix factor is 0 and leaves the grey; at 100 it is 2 and moves each channel twice as
// far from the grey. The clamp to alpha keeps the result a valid premultiplied colour.
constexpr const char* WholeFragmentShader = R"(
uniform highp sampler2DArray picture;
uniform float saturation;
in vec2 place;
out vec4 pixel;
void main() {
    vec4 color = texture(picture, vec3(place, 0.0));
    float grey = dot(color.rgb, vec3(0.2126, 0.7152, 0.0722));
    pixel = vec4(clamp(mix(vec3(grey), color.rgb, 1.0 + saturation / 100.0), 0.0, color.a), color.a);
}
)";

constexpr int Levels = TexturePages::Copies;

// Scales a part of a page down to a mipmap level.
Image ScaleToLevel(const ImageView& page, const Texels& texels, int level) {
    const int size = 1 << level;
    // Rounds outwards to whole blocks, because a block that is changed only in part needs a new
    // average too. At level 2, left = 5 and right = 11 give blocks 1 and 2, which are made from
    // texels 4 to 11.
    const int left = texels.left >> level;
    const int top = texels.top >> level;
    Image part(((texels.right + size - 1) >> level) - left, ((texels.bottom + size - 1) >> level) - top);
    for (int y = 0; y < part.height; ++y) {
        for (int x = 0; x < part.width; ++x) {
            int sums[4] = {};
            for (int i = 0; i < size * size; ++i) {
                const Pixel& pixel = page.At((left + x) * size + i % size, (top + y) * size + i / size);
                sums[0] += pixel.r;
                sums[1] += pixel.g;
                sums[2] += pixel.b;
                sums[3] += pixel.a;
            }
            const auto average = [&](int sum) { return static_cast<uint8_t>(sum / (size * size)); };
            part.At(x, y) = {average(sums[0]), average(sums[1]), average(sums[2]), average(sums[3])};
        }
    }
    return part;
}

GLuint Compile(GLenum kind, const char* text, std::string& error) {
    // The version directive must precede all other shader code and differs between desktop OpenGL
    // and OpenGL ES, so it is put in front here.
    const char* header = epoxy_is_desktop_gl() ? "#version 330 core\n" : "#version 300 es\nprecision highp float;\n";
    const char* parts[] = {header, text};
    const GLuint shader = glCreateShader(kind);
    glShaderSource(shader, 2, parts, nullptr);
    glCompileShader(shader);
    GLint isCompiled = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &isCompiled);
    if (!isCompiled) {
        char log[1024] = {};
        glGetShaderInfoLog(shader, sizeof log, nullptr, log);
        error = log;
    }
    return shader;
}

GLuint Link(const char* vertexShader, const char* fragmentShader, std::string& error) {
    const GLuint program = glCreateProgram();
    for (const GLuint shader :
         {Compile(GL_VERTEX_SHADER, vertexShader, error), Compile(GL_FRAGMENT_SHADER, fragmentShader, error)}) {
        glAttachShader(program, shader);
        // Only marks the shader: OpenGL keeps it until the program that it is attached to is
        // deleted.
        glDeleteShader(shader);
    }
    glLinkProgram(program);
    GLint isLinked = 0;
    glGetProgramiv(program, GL_LINK_STATUS, &isLinked);
    // A shader that doesn't compile also makes the linking fail, and its log says more than this
    // message would.
    if (!isLinked && error.empty())
        error = "the shaders can't be linked";
    return program;
}

// Records the attribute in the bound vertex array and ties it to the bound GL_ARRAY_BUFFER, so
// both must be bound before. `offset` is in bytes. Integers that aren't normalized reach the
// shader as whole floats, while normalized bytes become 0 to 1.
void SetAttribute(GLuint location, GLint size, GLenum type, bool isNormalized, size_t offset) {
    glVertexAttribPointer(location, size, type, isNormalized, sizeof(DrawVertex), reinterpret_cast<void*>(offset));
    glEnableVertexAttribArray(location);
}

// Splits a convex polygon into quads. The last one may have two identical corners.
void AppendQuads(std::vector<DrawVertex>& quads, const DrawVertex* vertices, size_t count) {
    // Fans out from the first corner. A pentagon gives 0, 1, 2, 3 and 0, 3, 4, 4, where the second
    // quad is really a triangle. Fewer than three vertices add nothing.
    for (size_t i = 1; i + 1 < count; i += 2) {
        quads.push_back(vertices[0]);
        quads.push_back(vertices[i]);
        quads.push_back(vertices[i + 1]);
        quads.push_back(vertices[std::min(i + 2, count - 1)]);
    }
}

} // namespace

// The locations are those in VertexShader. The vertex array remembers the layout together with the
// buffer, so drawing only has to bind the vertex array.
DrawBuffer::DrawBuffer() {
    glGenVertexArrays(1, &_vertexArray);
    glGenBuffers(1, &_vertices);
    glBindVertexArray(_vertexArray);
    glBindBuffer(GL_ARRAY_BUFFER, _vertices);
    SetAttribute(0, 2, GL_FLOAT, false, offsetof(DrawVertex, position));
    SetAttribute(1, 2, GL_UNSIGNED_SHORT, false, offsetof(DrawVertex, u));
    SetAttribute(2, 1, GL_UNSIGNED_SHORT, false, offsetof(DrawVertex, page));
    SetAttribute(3, 4, GL_UNSIGNED_BYTE, true, offsetof(DrawVertex, color));
}

DrawBuffer::~DrawBuffer() {
    glDeleteBuffers(1, &_vertices);
    glDeleteVertexArrays(1, &_vertexArray);
}

void DrawBuffer::Fill(DrawList& list) {
    list.Sort();
    std::vector<DrawVertex> quads;
    // Entries lose their texture here: Draw() shows the entire buffer with the shared pages, in
    // the order that Sort() has set.
    for (const DrawList::Entry& entry : list.Entries())
        AppendQuads(quads, &list.Vertices()[entry.firstVertex], entry.vertexCount);
    _quadCount = static_cast<int>(quads.size() / 4);
    glBindBuffer(GL_ARRAY_BUFFER, _vertices);
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(quads.size() * sizeof(DrawVertex)), quads.data(), GL_STATIC_DRAW);
}

RenderTexture::RenderTexture(int width, int height)
    : _width(width), _height(height), _texture(new Texture(width, height)) {
    // The former binding is restored below, so that creating a render texture between two draws
    // doesn't redirect the second.
    GLint former = 0;
    glGetIntegerv(GL_DRAW_FRAMEBUFFER_BINDING, &former);
    glGenFramebuffers(1, &_framebuffer);
    glBindFramebuffer(GL_FRAMEBUFFER, _framebuffer);
    glFramebufferTextureLayer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, _texture->_name, 0, 0);
    glBindFramebuffer(GL_FRAMEBUFFER, static_cast<GLuint>(former));
}

RenderTexture::~RenderTexture() {
    glDeleteFramebuffers(1, &_framebuffer);
}

Sprite RenderTexture::AsSprite(Rect bounds) const {
    // OpenGL stores the lowest row first, so top and bottom are swapped.
    const Texels texels = {0, 0, static_cast<uint16_t>(_height), static_cast<uint16_t>(_width), 0};
    return {{}, texels, bounds, _texture};
}

Image RenderTexture::Read() const {
    Image upsideDown(_width, _height);
    GLint former = 0;
    glGetIntegerv(GL_READ_FRAMEBUFFER_BINDING, &former);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, _framebuffer);
    glReadPixels(0, 0, _width, _height, GL_RGBA, GL_UNSIGNED_BYTE, upsideDown.pixels.data());
    glBindFramebuffer(GL_READ_FRAMEBUFFER, static_cast<GLuint>(former));

    Image image(_width, _height);
    for (int y = 0; y < _height; ++y)
        std::copy_n(&upsideDown.At(0, _height - 1 - y), _width, &image.At(0, y));
    return image;
}

Result<std::unique_ptr<Renderer>> Renderer::Create(TexturePages& pages) {
    std::unique_ptr<Renderer> renderer(new Renderer(pages));
    std::string error;
    renderer->_program = Link(VertexShader, FragmentShader, error);
    renderer->_wholeProgram = Link(WholeVertexShader, WholeFragmentShader, error);
    if (!error.empty())
        return Failure{"the graphics driver refuses our shaders: " + error};
    renderer->_viewUniform = glGetUniformLocation(renderer->_program, "view");
    renderer->_saturationUniform = glGetUniformLocation(renderer->_wholeProgram, "saturation");
    return renderer;
}

Renderer::Renderer(TexturePages& pages) : _pages(pages) {
    glGenVertexArrays(1, &_emptyVertexArray);
    glGenBuffers(1, &_indices);
    _stream = std::make_unique<DrawBuffer>();
    UploadPages();
}

Renderer::~Renderer() {
    glDeleteProgram(_program);
    glDeleteProgram(_wholeProgram);
    glDeleteTextures(1, &_texture);
    glDeleteBuffers(1, &_indices);
    glDeleteVertexArrays(1, &_emptyVertexArray);
}

// Allocates one page for text from the start. It usually suffices, and with some drivers each reallocation is slow.
void Renderer::UploadPages() {
    constexpr int Size = TexturePages::Size;
    // With 3 baked pages and no others, 4 are allocated, so UploadChanges() doesn't reallocate
    // until there are 5.
    _texturePageCount = std::max(_pages.PageCount(), _pages.BakedCount() + 1);
    glDeleteTextures(1, &_texture);
    glGenTextures(1, &_texture);
    glBindTexture(GL_TEXTURE_2D_ARRAY, _texture);
    // Without this limit, OpenGL would expect levels down to 1 by 1 and treat the texture as
    // incomplete if one were missing.
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MAX_LEVEL, Levels - 1);
    for (int level = 0; level < Levels; ++level) {
        glTexImage3D(GL_TEXTURE_2D_ARRAY, level, GL_RGBA8, Size >> level, Size >> level, _texturePageCount, 0, GL_RGBA,
                     GL_UNSIGNED_BYTE, nullptr);
    }
    for (int i = 0; i < _pages.BakedCount(); ++i) {
        for (int level = 0; level < Levels; ++level) {
            const ImageView& copy = _pages.BakedPage(i)[static_cast<size_t>(level)];
            glTexSubImage3D(GL_TEXTURE_2D_ARRAY, level, 0, 0, i, copy.width, copy.height, 1, GL_RGBA, GL_UNSIGNED_BYTE,
                            copy.pixels);
        }
    }
    for (int i = _pages.BakedCount(); i < _pages.PageCount(); ++i)
        UploadPart({static_cast<uint16_t>(i), 0, 0, Size, Size});
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MIN_FILTER, GL_LINEAR_MIPMAP_LINEAR);
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    // The pages have just been uploaded whole, so the changes recorded until now are discarded.
    _pages.TakeChanges();
}

void Renderer::UploadChanges() {
    if (_pages.PageCount() > _texturePageCount)
        UploadPages();
    // Binds the pages even if nothing has changed. Use(nullptr) returns early while _used is null,
    // so Draw() relies on this after DrawWhole() has left another texture bound.
    glBindTexture(GL_TEXTURE_2D_ARRAY, _texture);
    for (const Texels& texels : _pages.TakeChanges())
        UploadPart(texels);
}

// Uploads a part of a page at all mipmap levels. Computes the levels, because only baked pages come with them.
void Renderer::UploadPart(const Texels& texels) {
    for (int level = 0; level < Levels; ++level) {
        const Image part = ScaleToLevel(_pages.Page(texels.page), texels, level);
        glTexSubImage3D(GL_TEXTURE_2D_ARRAY, level, texels.left >> level, texels.top >> level, texels.page, part.width,
                        part.height, 1, GL_RGBA, GL_UNSIGNED_BYTE, part.pixels.data());
    }
}

void Renderer::SetTarget(const RenderTexture* target, int windowWidth, int windowHeight) {
    glBindFramebuffer(GL_FRAMEBUFFER, target ? target->_framebuffer : 0);
    _targetHeight = target ? target->_height : windowHeight;
    glViewport(0, 0, target ? target->_width : windowWidth, _targetHeight);
}

void Renderer::Clear(Color color) {
    if (isIdle)
        return;
    glClearColor(color.r * color.a, color.g * color.a, color.b * color.a, color.a);
    glClear(GL_COLOR_BUFFER_BIT);
}

void Renderer::Draw(DrawList& list, const View& view) {
    if (isIdle)
        return;
    UploadChanges();
    list.Sort();

    glUseProgram(_program);
    // Maps the view to the range from -1 to 1. With center.x = 3, halfHeight = 5 and aspect = 2, x
    // = 13 becomes (13 - 3) / 10 = 1, the right edge.
    glUniform4f(_viewUniform, -view.center.x, -view.center.y, 1 / (view.halfHeight * view.aspect), 1 / view.halfHeight);
    glEnable(GL_BLEND);
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);

    for (const DrawList::Entry& entry : list.Entries()) {
        if (entry.buffer) {
            // The quads gathered so far lie beneath the buffer and must be drawn first.
            // Use(nullptr) flushes only if it changes the texture, hence the extra Flush().
            Use(nullptr);
            Flush();
            DrawQuads(entry.buffer->_vertexArray, entry.buffer->_quadCount);
        } else {
            Use(entry.texture);
            AppendQuads(_pending, &list.Vertices()[entry.firstVertex], entry.vertexCount);
        }
    }
    // Leaves _used null, so that it doesn't keep a pointer to a sprite's texture after this call.
    Use(nullptr);
    Flush();
}

void Renderer::Use(Texture* texture) {
    if (texture == _used)
        return;
    // The pending quads belong to the former texture, so they must be drawn before the binding
    // changes.
    Flush();
    _used = texture;
    if (texture)
        texture->Upload();
    glBindTexture(GL_TEXTURE_2D_ARRAY, texture ? texture->_name : _texture);
}

void Renderer::Flush() {
    if (_pending.empty())
        return;
    glBindBuffer(GL_ARRAY_BUFFER, _stream->_vertices);
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(_pending.size() * sizeof(DrawVertex)), _pending.data(), GL_STREAM_DRAW);
    DrawQuads(_stream->_vertexArray, static_cast<int>(_pending.size() / 4));
    _pending.clear();
}

void Renderer::DrawQuads(uint32_t vertexArray, int count) {
    if (count == 0)
        return;
    glBindVertexArray(vertexArray);
    ReserveQuads(static_cast<size_t>(count));
    // The index buffer binding is part of the vertex array's state, so it is set for each vertex
    // array, and only after that one is bound.
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, _indices);
    glDrawElements(GL_TRIANGLES, count * 6, GL_UNSIGNED_INT, nullptr);
    ++_drawCallCount;
}

void Renderer::ReserveQuads(size_t count) {
    if (count <= _indexedQuads)
        return;
    // Reserves twice the need, so that slowly growing batches don't rebuild the indices each time:
    // 1500 quads reserve 3000, and anything up to 512 reserves 1024.
    _indexedQuads = std::max<size_t>(count * 2, 1024);
    std::vector<uint32_t> indices;
    indices.reserve(_indexedQuads * 6);
    for (uint32_t first = 0; first < _indexedQuads * 4; first += 4)
        indices.insert(indices.end(), {first, first + 1, first + 2, first, first + 2, first + 3});
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, _indices);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(indices.size() * sizeof(uint32_t)), indices.data(),
                 GL_STATIC_DRAW);
}

void Renderer::DrawWhole(const RenderTexture& texture, float saturation) {
    if (isIdle)
        return;
    glUseProgram(_wholeProgram);
    glUniform1f(_saturationUniform, saturation);
    glBindTexture(GL_TEXTURE_2D_ARRAY, texture._texture->_name);
    glEnable(GL_BLEND);
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    // Core profile OpenGL demands a bound vertex array, even though the shader reads no
    // attributes.
    glBindVertexArray(_emptyVertexArray);
    glDrawArrays(GL_TRIANGLES, 0, 3);
    ++_drawCallCount;
}

int Renderer::TakeDrawCallCount() {
    return std::exchange(_drawCallCount, 0);
}

} // namespace warren
