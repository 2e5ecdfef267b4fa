#pragma once

#include "engine/graphics/IntRect.h"

#include <string>
#include <vector>

namespace warren {

// Finds places for rectangles on a sheet. It keeps the largest free areas, which may overlap; each rectangle goes to
// the upper left corner of the leftmost one that has room, and every area it covers is cut into what is left around it.
class RectanglePacker {
public:
    // `padding` is the gap between rectangles; the edge of the sheet needs none.
    RectanglePacker(int width, int height, int padding) { Reset(width, height, padding); }

    void Reset(int width, int height, int padding);

    // Queues it for the next packing.
    void InsertRectangle(int width, int height, std::string id);

    // Sorted, the widest are placed first, and the higher ones of these; else the last. Gives the number of rectangles
    // that have a place now; one that found none is left out.
    int PackRectangles(bool sort = true);

    int RectangleCount() const { return static_cast<int>(_insertedRectangles.size()); }
    // In the order of placing.
    const IntRect& GetTextureRect(int index) const { return _insertedRectangles[static_cast<size_t>(index)]; }

    // Everything placed lies within.
    int PackedWidth() const { return _packedWidth; }
    int PackedHeight() const { return _packedHeight; }
    int Padding() const { return _padding; }

private:
    struct Area {
        int x;
        int y;
        int right;
        int bottom;

        int Width() const { return right - x; }
        int Height() const { return bottom - y; }
        bool IsInside(const Area& other) const {
            return x >= other.x && y >= other.y && right <= other.right && bottom <= other.bottom;
        }
    };

    struct SortableSize {
        int width;
        int height;
        std::string id;
    };

    int GetFreeAreaIndex(int width, int height) const;
    void GenerateNewFreeAreas(const IntRect& placed);
    void GenerateDividedAreas(const Area& divider, const Area& area);
    void FilterSelfSubAreas();

    int _width = 0;
    int _height = 0;
    int _padding = 0;
    int _packedWidth = 0;
    int _packedHeight = 0;
    std::vector<SortableSize> _insertList;
    std::vector<IntRect> _insertedRectangles;
    std::vector<Area> _freeAreas;
    std::vector<Area> _newFreeAreas;
};

} // namespace warren
