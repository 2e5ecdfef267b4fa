/*
 * Hands out pages of pixels and packs pictures into those that are filled at run time. Add finds
 * room through BeginRow, which turns to BeginPage when the current page is full; Copy then writes
 * the pixels and notes the changed area. TakeChanges passes these areas on and raises _drawCount,
 * which serves as the clock: a page last seen at an earlier count may be filled anew.
 */
#include "engine/graphics/TexturePages.h"

#include <algorithm>
#include <utility>

namespace warren {

std::vector<Image> WithSmallerCopies(Image page) {
    std::vector<Image> copies;
    copies.push_back(std::move(page));
    while (copies.size() < TexturePages::Copies)
        copies.push_back(Halve(copies.back()));
    return copies;
}

TexturePages::TexturePages() : _bakedCount(1) {
    Image page(Size, Size);
    // White covers only the middle pixel, but linear filtering may also read its neighbours.
    for (int y = 0; y < 3; ++y)
        std::fill_n(&page.At(0, y), 3, Pixel{255, 255, 255, 255});
    // The views in _bakedPages point into these images, so _owner has to hold them.
    const auto copies = std::make_shared<std::vector<Image>>(WithSmallerCopies(std::move(page)));
    _bakedPages = {{copies->begin(), copies->end()}};
    _owner = copies;
}

// _bakedCount is taken from the member, not the emptied parameter, so _bakedPages must stay
// declared before it.
TexturePages::TexturePages(std::vector<PageCopies> bakedPages, std::shared_ptr<const void> owner)
    : _bakedPages(std::move(bakedPages)), _owner(std::move(owner)), _bakedCount(static_cast<int>(_bakedPages.size())) {}

ImageView TexturePages::Page(int index) const {
    return index < _bakedCount ? _bakedPages[static_cast<size_t>(index)].front()
                               : _addedPages[static_cast<size_t>(index - _bakedCount)];
}

// A picture of 10 by 12 pixels takes up 14 by 16. On a new page it lies from 2, 2 to 12, 14, and
// the next one's space starts at x = 14.
std::optional<Texels> TexturePages::Add(const Image& image) {
    const int width = image.width + 2 * Gap;
    const int height = image.height + 2 * Gap;
    if (!BeginRow(width, height))
        return std::nullopt;

    Filling& filling = _fillings[_current];
    Texels texels;
    texels.page = static_cast<uint16_t>(static_cast<size_t>(_bakedCount) + _current);
    texels.left = static_cast<uint16_t>(filling.x + Gap);
    texels.top = static_cast<uint16_t>(filling.rowTop + Gap);
    texels.right = static_cast<uint16_t>(texels.left + image.width);
    texels.bottom = static_cast<uint16_t>(texels.top + image.height);
    Copy(image, texels);
    filling.x += width;
    filling.lastSeen = _drawCount;
    return texels;
}

// Copies the picture to its page. Also clears the gap around it, because the picture's edges are blended with the
// pixels next to them.
void TexturePages::Copy(const Image& image, const Texels& texels) {
    Image& page = _addedPages[_current];
    const Texels whole = {texels.page, static_cast<uint16_t>(texels.left - Gap),
                          static_cast<uint16_t>(texels.top - Gap), static_cast<uint16_t>(texels.right + Gap),
                          static_cast<uint16_t>(texels.bottom + Gap)};
    // A page that is filled anew isn't wiped as a whole, so old pixels may still be here.
    for (int y = whole.top; y < whole.bottom; ++y)
        std::fill_n(&page.At(whole.left, y), whole.right - whole.left, Pixel{});
    for (int y = 0; y < image.height; ++y)
        std::copy_n(&image.At(0, y), image.width, &page.At(texels.left, texels.top + y));
    _changes.push_back(whole);
}

// Finds space for a picture: in the current row, a new row or a new page. False if there is none.
bool TexturePages::BeginRow(int width, int height) {
    if (width > Size || height > Size)
        return false;
    if (!_fillings.empty()) {
        Filling& filling = _fillings[_current];
        // A lower picture may join the row, a higher one may not. Only the current page is tried,
        // and space left in its earlier rows isn't used.
        if (filling.x + width <= Size && height <= filling.rowBottom - filling.rowTop)
            return true;
        if (filling.rowBottom + height <= Size) {
            filling.x = 0;
            filling.rowTop = filling.rowBottom;
            filling.rowBottom += height;
            return true;
        }
    }
    if (!BeginPage())
        return false;
    _fillings[_current].rowBottom = height;
    return true;
}

bool TexturePages::BeginPage() {
    if (_addedPages.size() < MostAddedPages) {
        _addedPages.emplace_back(Size, Size);
        _fillings.emplace_back();
        _current = _fillings.size() - 1;
        return true;
    }
    const auto oldest = std::ranges::min_element(_fillings, {}, &Filling::lastSeen);
    // If even the oldest page is part of this frame, all are.
    if (oldest->lastSeen == _drawCount)
        return false;
    *oldest = {.refillCount = oldest->refillCount + 1};
    ++_refillCount;
    _current = static_cast<size_t>(oldest - _fillings.begin());
    return true;
}

std::vector<Texels> TexturePages::TakeChanges() {
    // From here on, pages seen before this call can be replaced.
    ++_drawCount;
    return std::exchange(_changes, {});
}

} // namespace warren
