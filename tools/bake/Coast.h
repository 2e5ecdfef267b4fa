#pragma once

#include "engine/Rect.h"

#include <array>
#include <string>

namespace warren {

// Where a tile's body ends. Its sides are open or go on in the next tile; an inner corner is what a tile shows of a
// neighbour's absence over the diagonal.
class Coast {
public:
    enum Side : unsigned { North = 1, East = 2, South = 4, West = 8 };

    static Coast OfSides(unsigned openSides, float radius);
    static Coast OfInnerCorner(Vector2 direction, float radius);

    // From the edge in tiles, negative on the body. `drop` moves the southern edges down: the body's footprint when it
    // rises that far above what is around it.
    float Distance(Vector2 point, float drop = 0) const;

    // What a picture must cover to show the body and `margin` around its open sides, and nothing of its neighbours.
    Rect Area(float margin) const;

    bool IsOpen(Side side) const { return (_openSides & side) != 0; }
    bool IsInnerCorner() const { return _openSides == 0 && (_corner.x != 0); }

private:
    unsigned _openSides = 0;
    Vector2 _corner; // where the open tile lies, -1 or 1 along both axes
    float _radius = 0;
};

// "nesw" to "c", by their open sides.
std::string SidesName(unsigned openSides);

struct InnerCorner {
    const char* name;
    Vector2 direction; // y downwards
};
inline constexpr std::array<InnerCorner, 4> InnerCorners = {
    {{"nw", {-1, -1}}, {"ne", {1, -1}}, {"es", {1, 1}}, {"sw", {-1, 1}}}};

} // namespace warren
