/*
 * Places queued rectangles one by one on a sheet of fixed size. PackRectangles() takes a size from
 * the queue, looks up a free area for it, and then replaces the areas it touches by the strips
 * left around it. Fresh strips gather in _newFreeAreas, where those inside another strip are
 * dropped before the rest join _freeAreas. Placed rectangles stay until Reset(), so more can be
 * inserted and packed later.
 */
#include "engine/graphics/RectanglePacker.h"

#include <algorithm>
#include <tuple>
#include <utility>

namespace warren {

namespace {

// Removes an element by replacing it with the last one.
template<class T> void RemoveUnordered(std::vector<T>& list, size_t index) {
    list[index] = list.back();
    list.pop_back();
}

} // namespace

void RectanglePacker::Reset(int width, int height, int padding) {
    _width = width;
    _height = height;
    _padding = padding;
    _packedWidth = 0;
    _packedHeight = 0;
    _insertList.clear();
    _insertedRectangles.clear();
    _freeAreas.assign(1, {0, 0, width, height});
}

void RectanglePacker::InsertRectangle(int width, int height, std::string id) {
    _insertList.push_back({width, height, std::move(id)});
}

int RectanglePacker::PackRectangles(bool sort) {
    if (sort) {
        // Ascending, because the loop below takes sizes from the back. The id settles ties between
        // equal sizes.
        std::ranges::sort(_insertList, [](const SortableSize& a, const SortableSize& b) {
            return std::tie(a.width, a.height, a.id) < std::tie(b.width, b.height, b.id);
        });
    }
    while (!_insertList.empty()) {
        SortableSize size = std::move(_insertList.back());
        _insertList.pop_back();
        const int index = GetFreeAreaIndex(size.width, size.height);
        if (index < 0)
            continue;
        const Area& area = _freeAreas[static_cast<size_t>(index)];
        const IntRect& placed =
            _insertedRectangles.emplace_back(IntRect{area.x, area.y, size.width, size.height, std::move(size.id)});
        // `area` must not be used from here on, because this call changes _freeAreas.
        GenerateNewFreeAreas(placed);
        _packedWidth = std::max(_packedWidth, placed.Right());
        _packedHeight = std::max(_packedHeight, placed.Bottom());
    }
    return RectangleCount();
}

int RectanglePacker::GetFreeAreaIndex(int width, int height) const {
    int bestX = _width + 1;
    int bestIndex = -1;
    for (int i = static_cast<int>(_freeAreas.size()) - 1; i >= 0; --i) {
        const Area& area = _freeAreas[static_cast<size_t>(i)];
        // There is no gap on an empty sheet, so a rectangle as wide as the sheet still fits.
        // Later, with a padding of 2, a width of 10 needs 12 in an area that starts left of or
        // above the packed edge.
        const int gap = area.x < _packedWidth || area.y < _packedHeight ? _padding : 0;
        const int neededWidth = width + gap;
        const int neededHeight = height + gap;
        if (area.x >= bestX || neededWidth > area.Width() || neededHeight > area.Height())
            continue;
        if (neededWidth == area.Width() && area.Width() <= area.Height() && area.right < _width)
            return i;
        bestIndex = i;
        bestX = area.x;
        if (neededHeight == area.Height() && area.Height() <= area.Width())
            return i;
    }
    return bestIndex;
}

void RectanglePacker::GenerateNewFreeAreas(const IntRect& placed) {
    const Area divider = {placed.x, placed.y, placed.Right() + _padding, placed.Bottom() + _padding};
    // Goes backwards, because RemoveUnordered() fills the hole with the last element, which has
    // been visited by then.
    for (size_t i = _freeAreas.size(); i-- > 0;) {
        const Area area = _freeAreas[i];
        // Skips areas that don't overlap the rectangle. Areas that touch its right or lower edge aren't skipped,
        // because one of the new free areas may contain them.
        if (area.x > divider.right || area.right <= divider.x || area.y > divider.bottom || area.bottom <= divider.y)
            continue;
        GenerateDividedAreas(divider, area);
        RemoveUnordered(_freeAreas, i);
    }
    FilterSelfSubAreas();
    _freeAreas.insert(_freeAreas.end(), _newFreeAreas.rbegin(), _newFreeAreas.rend());
    _newFreeAreas.clear();
}

// Strips keep the full height or width of the area, so they can overlap. If a divider of 30 by 20
// covers the upper left corner of a 100 by 100 area, one strip starts at x = 30 and the other at y
// = 20.
void RectanglePacker::GenerateDividedAreas(const Area& divider, const Area& area) {
    if (area.right > divider.right)
        _newFreeAreas.push_back({divider.right, area.y, area.right, area.bottom});
    if (area.x < divider.x)
        _newFreeAreas.push_back({area.x, area.y, divider.x, area.bottom});
    if (area.bottom > divider.bottom)
        _newFreeAreas.push_back({area.x, divider.bottom, area.right, area.bottom});
    if (area.y < divider.y)
        _newFreeAreas.push_back({area.x, area.y, area.right, divider.y});
}

void RectanglePacker::FilterSelfSubAreas() {
    for (size_t i = _newFreeAreas.size(); i-- > 0;) {
        for (size_t j = _newFreeAreas.size(); j-- > 0;) {
            // Of two identical areas only one is removed, because the other then has no twin left.
            if (i != j && _newFreeAreas[i].IsInside(_newFreeAreas[j])) {
                RemoveUnordered(_newFreeAreas, i);
                break;
            }
        }
    }
}

} // namespace warren
