#pragma once

#include "engine/Rect.h"

#include <array>
#include <string>

namespace warren {

// The outline of a tile's body. Each side is open or continues in the next tile. An inner corner belongs to a tile that
// is joined on two sides, but has no neighbour diagonally between them.
class Coast {
public:
    enum Side : unsigned { North = 1, East = 2, South = 4, West = 8 };

    static Coast OfSides(unsigned openSides, float radius);
    static Coast OfInnerCorner(Vector2 direction, float radius);

    // Distance from the outline in tiles, negative inside. `drop` moves the southern edges down by this many tiles, for
    // example to include the front of a wall.
    float Distance(Vector2 point, float drop = 0) const;

    // The area that contains the tile's body and a margin around its open sides, but nothing of the neighbouring tiles.
    Rect Area(float margin) const;

    bool IsOpen(Side side) const { return (_openSides & side) != 0; }
    bool IsInnerCorner() const { return _openSides == 0 && (_corner.x != 0); }

private:
    unsigned _openSides = 0;
    Vector2 _corner; // direction of the missing neighbour, -1 or 1 along both axes
    float _radius = 0;
};

// The first letters of the open sides, such as "ne" for north and east; "c" if there are none.
std::string SidesName(unsigned openSides);

struct InnerCorner {
    const char* name;
    Vector2 direction; // y points down
};
inline constexpr std::array<InnerCorner, 4> InnerCorners = {
    {{"nw", {-1, -1}}, {"ne", {1, -1}}, {"es", {1, 1}}, {"sw", {-1, 1}}}};

} // namespace warren
