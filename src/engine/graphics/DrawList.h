#pragma once

#include "engine/Color.h"
#include "engine/graphics/Sprite.h"
#include "engine/graphics/Transform2D.h"

#include <compare>
#include <cstddef>
#include <cstdint>
#include <optional>
#include <span>
#include <vector>

namespace warren {

class DrawBuffer;

// What covers what: higher layers lie in front, within a layer higher orders, and of equal ones what was added later.
struct DrawOrder {
    int32_t layer = 0;
    int32_t order = 0;

    friend auto operator<=>(const DrawOrder&, const DrawOrder&) = default;
};

enum class Blend { Normal, Additive }; // additive light brightens what is behind it

struct DrawVertex {
    static constexpr int StepsPerTexel = 16;

    Vector2 position;
    uint16_t u = 0; // in steps of a texel
    uint16_t v = 0;
    uint16_t page = 0;
    uint16_t padding = 0;
    uint8_t color[4] = {}; // premultiplied
};

// The pictures of one frame, as plain entries that are brought into order and drawn together.
class DrawList {
public:
    struct Entry {
        DrawOrder order;
        uint32_t firstVertex = 0;
        uint32_t vertexCount = 0;           // 4 for a picture; a shape may have more
        const DrawBuffer* buffer = nullptr; // instead of vertices
        Texture* texture = nullptr;         // null: the shared pages
    };

    // A texture of the sprite's own must live until the frame is drawn.
    void Add(const Sprite& sprite, const Transform2D& place, DrawOrder order, Color color = White,
             Blend blend = Blend::Normal);

    // Fills the area with the picture in its own size, laid so that one stands at `origin`.
    void AddTiled(const Sprite& sprite, Rect area, Vector2 origin, DrawOrder order, Color color = White);

    // A convex shape in one colour, its corners in order.
    void AddShape(std::span<const Vector2> corners, DrawOrder order, Color color, Blend blend = Blend::Normal);
    void AddRect(Rect rect, DrawOrder order, Color color);
    void AddLine(Vector2 from, Vector2 to, float width, DrawOrder order, Color color);

    // What was drawn into a buffer, as one piece. The buffer must live until the frame is drawn.
    void Add(const DrawBuffer& buffer, DrawOrder order);

    // What is in another list, in its own order, as one piece.
    void Add(DrawList& pictures, DrawOrder order);

    // What is added while there is a mask is cut to its inside.
    void SetMask(std::optional<Rect> mask);
    // Counter-clockwise.
    void SetConvexMask(std::span<const Vector2> corners) { _mask.assign(corners.begin(), corners.end()); }

    void Clear();
    void Sort();
    const std::vector<Entry>& Entries() const { return _entries; }
    const std::vector<DrawVertex>& Vertices() const { return _vertices; }

private:
    // Entries of the same order, one after the other.
    struct Run {
        DrawOrder order;
        uint32_t begin;
        uint32_t end;

        friend auto operator<=>(const Run&, const Run&) = default;
    };

    void AddPolygon(std::span<DrawVertex> vertices, DrawOrder order, Texture* texture = nullptr);

    std::vector<Entry> _entries;
    std::vector<DrawVertex> _vertices;
    std::vector<Vector2> _mask; // empty for none

    // Only used while it is sorted.
    std::vector<Run> _runs;
    std::vector<Entry> _sorted;
};

} // namespace warren
