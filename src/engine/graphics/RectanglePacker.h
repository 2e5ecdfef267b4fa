#pragma once

#include "engine/graphics/IntRect.h"

#include <string>
#include <vector>

namespace warren {

// Packs rectangles into a sheet. Keeps a list of the largest free areas, which may overlap. Each rectangle goes to the
// upper left corner of the leftmost area that is large enough, and the areas that it covers are split into what remains
// around it.
class RectanglePacker {
public:
    // `padding` is the gap between rectangles, in pixels. There is none at the edge of the sheet.
    RectanglePacker(int width, int height, int padding) { Reset(width, height, padding); }

    void Reset(int width, int height, int padding);

    // Adds a rectangle, which the next PackRectangles() will place.
    void InsertRectangle(int width, int height, std::string id);

    // Places the rectangles: if `sort` is set, the widest first, then the highest, otherwise in reverse order of
    // insertion. Those that don't fit are dropped. Returns the number of all rectangles placed so far.
    int PackRectangles(bool sort = true);

    int RectangleCount() const { return static_cast<int>(_insertedRectangles.size()); }
    // The placed rectangles, in the order in which they were placed.
    const IntRect& GetTextureRect(int index) const { return _insertedRectangles[static_cast<size_t>(index)]; }

    // The size of the part of the sheet that is in use.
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
