#include "engine/graphics/TexturePages.h"

#include <algorithm>
#include <utility>

namespace warren {

TexturePages::TexturePages(std::vector<Image> bakedPages) : _pages(std::move(bakedPages)) {
    if (_pages.empty()) {
        Image& page = _pages.emplace_back(Size, Size);
        for (int y = 0; y < 3; ++y)
            std::fill_n(&page.At(0, y), 3, Pixel{255, 255, 255, 255});
    }
    _bakedCount = static_cast<int>(_pages.size());
}

std::optional<Texels> TexturePages::Add(const Image& image) {
    const int width = image.width + 2 * Gap;
    const int height = image.height + 2 * Gap;
    const bool fits =
        static_cast<int>(_pages.size()) > _bakedCount && _x + width <= Size && height <= _rowBottom - _rowTop;
    if (!fits && !BeginRow(width, height))
        return std::nullopt;

    Texels texels;
    texels.page = static_cast<uint16_t>(_pages.size() - 1);
    texels.left = static_cast<uint16_t>(_x + Gap);
    texels.top = static_cast<uint16_t>(_rowTop + Gap);
    texels.right = static_cast<uint16_t>(texels.left + image.width);
    texels.bottom = static_cast<uint16_t>(texels.top + image.height);
    for (int y = 0; y < image.height; ++y)
        std::copy_n(&image.At(0, y), image.width, &_pages.back().At(texels.left, texels.top + y));

    // With the gap: a new page holds anything, and the edge of a picture is blended with what lies beside it.
    _changes.push_back({texels.page, static_cast<uint16_t>(_x), static_cast<uint16_t>(_rowTop),
                        static_cast<uint16_t>(_x + width), static_cast<uint16_t>(_rowTop + height)});
    _x += width;
    return texels;
}

bool TexturePages::BeginRow(int width, int height) {
    if (width > Size || height > Size)
        return false;
    _x = 0;
    _rowTop = _rowBottom;
    if (static_cast<int>(_pages.size()) == _bakedCount || _rowTop + height > Size) {
        if (static_cast<int>(_pages.size()) == MostPages())
            return false;
        _pages.emplace_back(Size, Size);
        _rowTop = 0;
    }
    _rowBottom = _rowTop + height;
    return true;
}

std::vector<Texels> TexturePages::TakeChanges() {
    return std::exchange(_changes, {});
}

} // namespace warren
