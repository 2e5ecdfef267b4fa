#include "Packing.h"

#include "engine/graphics/RectanglePacker.h"
#include "engine/graphics/TextureExtensions.h"

#include <algorithm>
#include <map>

namespace warren {

namespace {

constexpr int Size = TexturePages::Size;
constexpr int Gap = 4; // pixels around each image, because neighbouring images blend in the mipmaps of a page
constexpr int WhiteSize = 16;

// Copies an image to a page. If its visible part touches the edge of the drawing, the edge pixels are repeated in the
// gap around it. So there is no visible seam where two drawings meet.
void Copy(const Image& image, const IntRect& part, Image& page, int left, int top) {
    const auto reach = [](bool touches) { return touches ? Gap : 0; };
    const int x0 = -reach(part.x == 0);
    const int y0 = -reach(part.y == 0);
    const int x1 = part.width + reach(part.Right() == image.width);
    const int y1 = part.height + reach(part.Bottom() == image.height);
    for (int y = y0; y < y1; ++y) {
        for (int x = x0; x < x1; ++x) {
            page.At(left + x, top + y) =
                image.At(std::clamp(part.x + x, 0, image.width - 1), std::clamp(part.y + y, 0, image.height - 1));
        }
    }
}

// Adds a page, and removes those images from `waiting` that fit on it.
void FillPage(const BakedPictures& pictures, const std::vector<IntRect>& parts, std::vector<size_t>& waiting,
              std::vector<Texels>& places, std::vector<Image>& pages) {
    const size_t page = pages.size();
    Image& image = pages.emplace_back(Size, Size);
    const int top = page == 0 ? WhiteSize : 0;
    for (int y = 0; y < top; ++y)
        std::fill_n(&image.At(0, y), WhiteSize, Pixel{255, 255, 255, 255});

    RectanglePacker packer(Size, Size - top, 0);
    for (const size_t index : waiting)
        packer.InsertRectangle(parts[index].width + 2 * Gap, parts[index].height + 2 * Gap, std::to_string(index));
    packer.PackRectangles();
    for (int i = 0; i < packer.RectangleCount(); ++i) {
        const IntRect& rect = packer.GetTextureRect(i);
        const size_t index = std::stoul(rect.id);
        const int x = rect.x + Gap;
        const int y = rect.y + Gap + top;
        Copy(pictures[index].image, parts[index], image, x, y);
        places[index] = {static_cast<uint16_t>(page), static_cast<uint16_t>(x), static_cast<uint16_t>(y),
                         static_cast<uint16_t>(x + parts[index].width), static_cast<uint16_t>(y + parts[index].height)};
    }
    std::erase_if(waiting, [&places](size_t index) { return places[index].right > 0; });
}

// The visible part of an image, in tiles relative to its pivot.
Rect BoundsOf(const BakedPicture& picture, const IntRect& part) {
    if (part.width == 0)
        return {};
    const float scale = 1.f / static_cast<float>(picture.pixelsPerTile);
    return {(static_cast<float>(part.x) - picture.pivot.x) * scale,
            (picture.pivot.y - static_cast<float>(part.Bottom())) * scale, static_cast<float>(part.width) * scale,
            static_cast<float>(part.height) * scale};
}

} // namespace

Result<SpriteSheetFile> Pack(const BakedPictures& pictures) {
    std::vector<IntRect> parts; // the visible part of each image
    std::vector<size_t> waiting;
    for (const BakedPicture& picture : pictures) {
        const IntRect& part = parts.emplace_back(TextureExtensions::VisiblePart(picture.image));
        if (part.width == 0)
            continue; // an empty image needs no space
        if (part.width + 2 * Gap > Size || part.height + 2 * Gap > Size)
            return Failure{picture.folder + "/" + picture.name + " is larger than a page"};
        waiting.push_back(parts.size() - 1);
    }

    std::vector<Image> pages;
    std::vector<Texels> places(pictures.size());
    do {
        FillPage(pictures, parts, waiting, places, pages);
    } while (!waiting.empty());
    const auto copies = std::make_shared<std::vector<std::vector<Image>>>();
    for (Image& page : pages)
        copies->push_back(WithSmallerCopies(std::move(page)));
    SpriteSheetFile sheets{.pages = {}, .atlases = {}, .owner = copies};
    for (const std::vector<Image>& page : *copies)
        sheets.pages.emplace_back(page.begin(), page.end());

    std::map<std::string, SpriteAtlas> atlases;
    for (size_t i = 0; i < pictures.size(); ++i) {
        const BakedPicture& picture = pictures[i];
        SpriteAtlas& atlas = atlases[picture.folder];
        atlas.path = picture.folder;
        atlas.sprites.push_back({picture.name, places[i], BoundsOf(picture, parts[i])});
    }
    for (auto& [path, atlas] : atlases)
        sheets.atlases.push_back(std::move(atlas));
    return sheets;
}

} // namespace warren
