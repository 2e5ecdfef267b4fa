/*
 * Turns sprites, tiles, shapes and lines into convex polygons, whose vertices are collected in one
 * array while entries refer to them by position. They all pass through AddPolygon, which cuts them
 * to the mask that is set at that moment. Buffers and the entries of other lists are added without
 * this cut. Sort reorders only the entries, so the vertices stay where they are and the positions
 * remain valid.
 */
#include "engine/graphics/DrawList.h"

#include "engine/graphics/TexturePages.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace warren {

namespace {

// Limits the corners of a clipped sprite or shape. A sprite has four, and each side of the mask adds at most one.
constexpr size_t MostCutVertices = 32;

// Has a fixed size, so that clipping needs no heap memory. Add ignores vertices once the array is
// full.
struct Polygon {
    std::array<DrawVertex, MostCutVertices> vertices;
    size_t count = 0;

    void Add(const DrawVertex& vertex) {
        if (count < MostCutVertices)
            vertices[count++] = vertex;
    }
};

// Rounds a positive number to the nearest integer. Faster than std::lround, which would take most of the time per
// vertex.
template<class Whole> Whole Nearest(float positive) {
    constexpr float Half = 0.5f;
    // The conversion cuts off the fraction: 2.6 becomes 3.1 and then 3, while 2.4 becomes 2.9 and
    // then 2. The result must fit into the type.
    return static_cast<Whole>(positive + Half);
}

uint8_t ToByte(float value) {
    return Nearest<uint8_t>(std::clamp(value, 0.f, 1.f) * 255);
}

void SetColor(DrawVertex& vertex, Color color, Blend blend) {
    // Multiplied before rounding, so that precision is lost only once. A red of 1 with an alpha of
    // 0.5 is stored as 128.
    vertex.color[0] = ToByte(color.r * color.a);
    vertex.color[1] = ToByte(color.g * color.a);
    vertex.color[2] = ToByte(color.b * color.a);
    // Colours are premultiplied, so an alpha of 0 adds the colour to the background without covering it.
    vertex.color[3] = blend == Blend::Additive ? 0 : ToByte(color.a);
}

std::array<DrawVertex, 4> QuadOf(const Sprite& sprite, const Transform2D& place, Color color, Blend blend) {
    const Rect& bounds = sprite.bounds;
    const Texels& texels = sprite.texels;
    std::array<DrawVertex, 4> quad;
    quad[0].page = texels.page;
    SetColor(quad[0], color, blend);
    quad[1] = quad[2] = quad[3] = quad[0];
    // The corners run counter-clockwise from the lower left, before the transform. CutUpright
    // relies on 0 and 2 being opposite corners.
    quad[0].position = place({bounds.x, bounds.y});
    quad[1].position = place({bounds.XMax(), bounds.y});
    quad[2].position = place({bounds.XMax(), bounds.YMax()});
    quad[3].position = place({bounds.x, bounds.YMax()});
    // Fixed-point numbers allow edges within a texel: texel 10 is stored as 160, and 10.5 as 168.
    quad[0].u = quad[3].u = static_cast<uint16_t>(texels.left * DrawVertex::StepsPerTexel);
    quad[1].u = quad[2].u = static_cast<uint16_t>(texels.right * DrawVertex::StepsPerTexel);
    quad[0].v = quad[1].v = static_cast<uint16_t>(texels.bottom * DrawVertex::StepsPerTexel);
    quad[2].v = quad[3].v = static_cast<uint16_t>(texels.top * DrawVertex::StepsPerTexel);
    return quad;
}

// Clips an axis-aligned quad, which is faster than the general Cut().
void CutUpright(std::array<DrawVertex, 4>& quad, Rect area) {
    // Copies, because the loop overwrites the corners it measures from. They must differ in x and
    // y, or the shares below would divide by zero.
    const DrawVertex from = quad[0];
    const DrawVertex to = quad[2];
    for (DrawVertex& vertex : quad) {
        vertex.position = {std::clamp(vertex.position.x, area.x, area.XMax()),
                           std::clamp(vertex.position.y, area.y, area.YMax())};
        // Moves the texture along with the edge. If a quad from x = 2 to 4 is cut at 3, its left
        // corners get the share 0.5, so a u between 0 and 160 becomes 80.
        const float across = (vertex.position.x - from.position.x) / (to.position.x - from.position.x);
        const float up = (vertex.position.y - from.position.y) / (to.position.y - from.position.y);
        vertex.u = Nearest<uint16_t>(std::lerp(float(from.u), float(to.u), across));
        vertex.v = Nearest<uint16_t>(std::lerp(float(from.v), float(to.v), up));
    }
}

// Page and colour are taken from the first vertex, which is enough because all vertices of a
// polygon share them.
DrawVertex Between(const DrawVertex& a, const DrawVertex& b, float share) {
    DrawVertex vertex = a;
    vertex.position = a.position + (b.position - a.position) * share;
    vertex.u = static_cast<uint16_t>(std::lround(std::lerp(float(a.u), float(b.u), share)));
    vertex.v = static_cast<uint16_t>(std::lround(std::lerp(float(a.v), float(b.v), share)));
    return vertex;
}

// Cuts off the part of the polygon that is on the negative side of a line. `distance` returns a point's signed distance
// from the line, in any unit.
template<class Distance> Polygon Cut(const Polygon& polygon, Distance distance) {
    Polygon inside;
    // Follows each edge from a to b, including the one that closes the polygon. It keeps a if that
    // is inside, and adds the crossing point if the edge changes sides. A polygon entirely outside
    // ends up empty.
    for (size_t i = 0; i < polygon.count; ++i) {
        const DrawVertex& a = polygon.vertices[i];
        const DrawVertex& b = polygon.vertices[(i + 1) % polygon.count];
        const float da = distance(a.position);
        const float db = distance(b.position);
        if (da >= 0)
            inside.Add(a);
        // The signs differ here, so the divisor can't be 0. With the distances 3 and -1, the
        // crossing is at 3 / 4 of the edge.
        if ((da < 0) != (db < 0))
            inside.Add(Between(a, b, da / (da - db)));
    }
    return inside;
}

Polygon CutToShape(std::span<const DrawVertex> vertices, std::span<const Vector2> corners) {
    Polygon polygon;
    for (const DrawVertex& vertex : vertices)
        polygon.Add(vertex);
    for (size_t i = 0; i < corners.size(); ++i) {
        const Vector2 from = corners[i];
        const Vector2 side = corners[(i + 1) % corners.size()] - from;
        // This cross product is positive to the left of the side, which is the inside if the
        // corners run counter-clockwise. It isn't divided by the side's length, as Cut only needs
        // ratios and signs.
        polygon = Cut(polygon, [=](Vector2 p) { return side.x * (p.y - from.y) - side.y * (p.x - from.x); });
    }
    return polygon;
}

// Counter-clockwise, as SetConvexMask requires.
std::array<Vector2, 4> CornersOf(Rect rect) {
    return {{{rect.x, rect.y}, {rect.XMax(), rect.y}, {rect.XMax(), rect.YMax()}, {rect.x, rect.YMax()}}};
}

} // namespace

void DrawList::SetMask(std::optional<Rect> mask) {
    if (mask)
        SetConvexMask(CornersOf(*mask));
    else
        _mask.clear();
}

void DrawList::Add(const Sprite& sprite, const Transform2D& place, DrawOrder order, Color color, Blend blend) {
    std::array<DrawVertex, 4> quad = QuadOf(sprite, place, color, blend);
    AddPolygon(quad, order, sprite.texture.get());
}

void DrawList::AddTiled(const Sprite& sprite, Rect area, Vector2 origin, DrawOrder order, Color color) {
    const Rect& bounds = sprite.bounds;
    // With a bounds size of 0, the divisions below would fail and the loops wouldn't advance.
    if (bounds.width <= 0 || bounds.height <= 0 || area.width <= 0 || area.height <= 0)
        return;
    const Vector2 corner = origin + Vector2{bounds.x, bounds.y};
    // Rounds down, as a plain cast would round towards 0 and leave a gap at negative positions. If
    // the area starts 1 left of the corner and tiles are 2 wide, -0.5 must give column -1.
    const int firstColumn = static_cast<int>(std::floor((area.x - corner.x) / bounds.width));
    const int firstRow = static_cast<int>(std::floor((area.y - corner.y) / bounds.height));
    for (int row = firstRow; corner.y + float(row) * bounds.height < area.YMax(); ++row) {
        for (int column = firstColumn; corner.x + float(column) * bounds.width < area.XMax(); ++column) {
            const Vector2 place = origin + Vector2{float(column) * bounds.width, float(row) * bounds.height};
            std::array<DrawVertex, 4> quad = QuadOf(sprite, Transform2D::Of(place), color, Blend::Normal);
            // Cuts the tiles at the border to the area. A mask is applied in addition, by
            // AddPolygon.
            CutUpright(quad, area);
            AddPolygon(quad, order, sprite.texture.get());
        }
    }
}

void DrawList::AddShape(std::span<const Vector2> corners, DrawOrder order, Color color, Blend blend) {
    Polygon polygon;
    for (const Vector2 corner : corners) {
        DrawVertex vertex;
        vertex.position = corner;
        // All corners share one texture position, so clipping a shape can't shift its texture
        // coordinates.
        vertex.u = TexturePages::White.left * DrawVertex::StepsPerTexel;
        vertex.v = TexturePages::White.top * DrawVertex::StepsPerTexel;
        vertex.page = TexturePages::White.page;
        SetColor(vertex, color, blend);
        polygon.Add(vertex);
    }
    AddPolygon({polygon.vertices.data(), polygon.count}, order);
}

void DrawList::AddRect(Rect rect, DrawOrder order, Color color) {
    AddShape(CornersOf(rect), order, color);
}

void DrawList::AddLine(Vector2 from, Vector2 to, float width, DrawOrder order, Color color) {
    const Vector2 along = to - from;
    const float length = std::hypot(along.x, along.y);
    // Without a length there is no direction to put the width across.
    if (length <= 0)
        return;
    // Perpendicular to the line and half as long as its width. From (0, 0) to (4, 0) with a width
    // of 2, it is (0, 1), so the corners lie at y = -1 and 1.
    const Vector2 side = Vector2{-along.y, along.x} * (width / 2 / length);
    const Vector2 corners[] = {from - side, to - side, to + side, from + side};
    AddShape(corners, order, color);
}

// The entry has no vertices of its own, and the mask doesn't affect it.
void DrawList::Add(const DrawBuffer& buffer, DrawOrder order) {
    Entry& entry = _entries.emplace_back();
    entry.order = order;
    entry.buffer = &buffer;
}

void DrawList::Add(DrawList& pictures, DrawOrder order) {
    // Sorted first, because its entries lose their own orders below. From then on, only their
    // sequence keeps them in the right order. The other list stays sorted, and must not be this
    // list itself.
    pictures.Sort();
    const auto firstVertex = static_cast<uint32_t>(_vertices.size());
    _vertices.insert(_vertices.end(), pictures._vertices.begin(), pictures._vertices.end());
    for (Entry entry : pictures._entries) {
        entry.order = order;
        // The copied vertices now start behind the existing ones: with 8 vertices here, an entry
        // that began at 4 begins at 12.
        entry.firstVertex += firstVertex;
        _entries.push_back(entry);
    }
}

void DrawList::AddPolygon(std::span<DrawVertex> vertices, DrawOrder order, Texture* texture) {
    // Declared outside the block because `vertices` points into it until the end of the method.
    std::optional<Polygon> cut;
    if (!_mask.empty()) {
        cut = CutToShape(vertices, _mask);
        vertices = {cut->vertices.data(), cut->count};
    }
    // The mask may have cut off everything, or left less than a triangle.
    if (vertices.size() < 3)
        return;
    Entry& entry = _entries.emplace_back();
    entry.order = order;
    entry.firstVertex = static_cast<uint32_t>(_vertices.size());
    entry.vertexCount = static_cast<uint32_t>(vertices.size());
    entry.texture = texture;
    _vertices.insert(_vertices.end(), vertices.begin(), vertices.end());
}

// Also ends the clipping, so a mask must be set again after this.
void DrawList::Clear() {
    _entries.clear();
    _vertices.clear();
    _mask.clear();
}

// Entries that are added one after the other often have the same order, so this sorts whole runs instead of single
// entries.
void DrawList::Sort() {
    _runs.clear();
    for (uint32_t i = 0; i < _entries.size(); ++i) {
        const DrawOrder order = _entries[i].order;
        if (_runs.empty() || _runs.back().order != order)
            _runs.push_back({order, i, i});
        // The end is exclusive. The orders 1, 1, 0 give the runs 0 to 2 and 2 to 3, which are then
        // swapped, so the entries follow as 2, 0, 1.
        ++_runs.back().end;
    }
    // Runs with equal orders are compared by their beginning, so entries added later stay behind
    // earlier ones although this sort isn't stable.
    std::ranges::sort(_runs);
    _sorted.clear();
    for (const Run& run : _runs)
        _sorted.insert(_sorted.end(), _entries.begin() + run.begin, _entries.begin() + run.end);
    std::swap(_entries, _sorted);
}

} // namespace warren
