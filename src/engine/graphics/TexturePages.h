#pragma once

#include "engine/graphics/Image.h"
#include "engine/graphics/Sprite.h"

#include <memory>
#include <optional>
#include <vector>

namespace warren {

// A page and its smaller copies, each half the size of the one before.
using PageCopies = std::vector<ImageView>;
std::vector<Image> WithSmallerCopies(Image page);

// The pixels of what is drawn most, on pages of one size: so a frame needs few other textures and few draw calls. The
// first pages are baked; on the last ones room is found at run time, for letters.
//
// When these pages are full, the one that was not seen for longest is filled anew. A screen has fewer pixels than they
// have together, so there nearly always is one.
class TexturePages {
public:
    static constexpr int Size = 2048;
    // With the page itself: pictures are never drawn much smaller than a sixteenth.
    static constexpr int Copies = 5;
    static constexpr int Gap = 2; // free pixels around each picture that is added

    // A white pixel's middle lies here, for whatever has a colour only.
    static constexpr Texels White = {0, 1, 1, 2, 2};

    // One empty page with White.
    TexturePages();
    // `owner` keeps their pixels.
    TexturePages(std::vector<PageCopies> bakedPages, std::shared_ptr<const void> owner);

    // None when everything on the pages is part of the frame that is being drawn.
    std::optional<Texels> Add(const Image& image);

    // For what was added and is drawn again.
    void MarkSeen(int page) { _fillings[static_cast<size_t>(page - _bakedCount)].lastSeen = _drawCount; }

    // How often the page has been filled anew: what was added before is gone. And all pages together.
    int RefillCount(int page) const { return _fillings[static_cast<size_t>(page - _bakedCount)].refillCount; }
    int RefillCount() const { return _refillCount; }

    // The pages that are there now.
    int PageCount() const { return _bakedCount + static_cast<int>(_addedPages.size()); }
    ImageView Page(int index) const;
    static constexpr int MostAddedPages = 4;
    int BakedCount() const { return _bakedCount; }
    const PageCopies& BakedPage(int index) const { return _bakedPages[static_cast<size_t>(index)]; }

    // For whoever draws: what has changed since the last call. What was marked as seen until now is then on its way to
    // the screen, and may be replaced.
    std::vector<Texels> TakeChanges();

private:
    // Pictures stand in rows; a row is as high as its first picture.
    struct Filling {
        int x = 0;
        int rowTop = 0;
        int rowBottom = 0;
        int refillCount = 0;
        int64_t lastSeen = 0;
    };

    bool BeginRow(int width, int height);
    bool BeginPage();
    void Copy(const Image& image, const Texels& texels);

    std::vector<PageCopies> _bakedPages;
    std::shared_ptr<const void> _owner; // of their pixels
    int _bakedCount = 0;
    std::vector<Image> _addedPages;
    std::vector<Filling> _fillings; // of the pages that aren't baked
    size_t _current = 0;            // of them
    int _refillCount = 0;
    int64_t _drawCount = 1;
    std::vector<Texels> _changes;
};

} // namespace warren
