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

// Higher layers are drawn in front of lower ones. Within a layer, the higher order is in front, and among equal orders
// the entry that was added later.
struct DrawOrder {
    int32_t layer = 0;
    int32_t order = 0;

    friend auto operator<=>(const DrawOrder&, const DrawOrder&) = default;
};

enum class Blend { Normal, Additive }; // additive sprites brighten what is behind them

struct DrawVertex {
    static constexpr int StepsPerTexel = 16;

    Vector2 position;
    uint16_t u = 0; // in 1/16 texels
    uint16_t v = 0;
    uint16_t page = 0;
    uint16_t padding = 0;
    uint8_t color[4] = {}; // premultiplied by alpha
};

// Everything that is drawn in one frame, as a list of entries that are sorted and then drawn together.
class DrawList {
public:
    struct Entry {
        DrawOrder order;
        uint32_t firstVertex = 0;
        uint32_t vertexCount = 0;           // 4 for a sprite; shapes may have more
        const DrawBuffer* buffer = nullptr; // if set, drawn instead of the vertices
        Texture* texture = nullptr;         // null for the shared texture pages
    };

    // If the sprite has its own texture, that must stay alive until the frame is drawn.
    void Add(const Sprite& sprite, const Transform2D& place, DrawOrder order, Color color = White,
             Blend blend = Blend::Normal);

    // Fills the area with copies of the sprite, side by side. One of them has its pivot at `origin`.
    void AddTiled(const Sprite& sprite, Rect area, Vector2 origin, DrawOrder order, Color color = White);

    // AddShape() draws a convex polygon in one colour. Its corners must be in order, clockwise or counter-clockwise.
    void AddShape(std::span<const Vector2> corners, DrawOrder order, Color color, Blend blend = Blend::Normal);
    void AddRect(Rect rect, DrawOrder order, Color color);
    void AddLine(Vector2 from, Vector2 to, float width, DrawOrder order, Color color);

    // Adds the content of a buffer as a single entry. The buffer must stay alive until the frame is drawn.
    void Add(const DrawBuffer& buffer, DrawOrder order);

    // Adds all entries of another list, and draws them at the given order. Their order among each other stays the same.
    void Add(DrawList& pictures, DrawOrder order);

    // Clips everything that is added from now on to this area. Without an area, ends the clipping.
    void SetMask(std::optional<Rect> mask);
    // Corners in counter-clockwise order.
    void SetConvexMask(std::span<const Vector2> corners) { _mask.assign(corners.begin(), corners.end()); }

    void Clear();
    void Sort();
    const std::vector<Entry>& Entries() const { return _entries; }
    const std::vector<DrawVertex>& Vertices() const { return _vertices; }

private:
    // Consecutive entries with the same order.
    struct Run {
        DrawOrder order;
        uint32_t begin;
        uint32_t end;

        friend auto operator<=>(const Run&, const Run&) = default;
    };

    void AddPolygon(std::span<DrawVertex> vertices, DrawOrder order, Texture* texture = nullptr);

    std::vector<Entry> _entries;
    std::vector<DrawVertex> _vertices;
    std::vector<Vector2> _mask; // empty if there is no mask

    // Only used by Sort(). They are members so that their memory is reused.
    std::vector<Run> _runs;
    std::vector<Entry> _sorted;
};

} // namespace warren
