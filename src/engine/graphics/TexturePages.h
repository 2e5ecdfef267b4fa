#pragma once

#include "engine/graphics/Image.h"
#include "engine/graphics/Sprite.h"

#include <optional>
#include <vector>

namespace warren {

// The pixels of everything that can be drawn, on pages of one size: so a frame needs no other texture and is one draw
// call. The first pages are baked; on the last ones room is found at run time, for letters and for pictures that
// arrive later.
class TexturePages {
public:
    static constexpr int Size = 2048;
    static constexpr int Gap = 2; // free pixels around each picture that is added

    // A white pixel's middle lies here, for whatever has a colour only.
    static constexpr Texels White = {0, 1, 1, 2, 2};

    // Without baked pages there is one empty page with White.
    explicit TexturePages(std::vector<Image> bakedPages = {});

    // None when the pages are full.
    std::optional<Texels> Add(const Image& image);

    // The pages that are there now, and those that may still come.
    const std::vector<Image>& Pages() const { return _pages; }
    static constexpr int MostAddedPages = 3;
    int MostPages() const { return _bakedCount + MostAddedPages; }

    // What has changed since the last call.
    std::vector<Texels> TakeChanges();

private:
    bool BeginRow(int width, int height);

    std::vector<Image> _pages;
    int _bakedCount = 0;
    std::vector<Texels> _changes;

    // Pictures stand in rows; a row is as high as its first picture.
    int _x = 0;
    int _rowTop = 0;
    int _rowBottom = 0;
};

} // namespace warren
