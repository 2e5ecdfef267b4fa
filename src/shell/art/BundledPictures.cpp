/*
 * Turns the pictures listed in a bundle's JSON into an atlas on a single texture. Each PNG is
 * decoded, given a place by the packer, and recorded as a sprite with its texels and its size in
 * tiles. Only when all places are known is the sheet created, filled and shared among the sprites.
 * One bad picture makes the whole atlas fail, with a message that names the cause.
 */
#include "shell/art/BundledPictures.h"

#include "backend/bundles/RemoteBundleManager.h"
#include "engine/OrderedMap.h"
#include "engine/Record.h"
#include "engine/RecordJson.h"
#include "engine/Vector.h"
#include "engine/graphics/Image.h"
#include "engine/graphics/RectanglePacker.h"
#include "engine/graphics/Texture.h"

#include <algorithm>

namespace warren {

namespace {

struct ListedPicture {
    std::string file;
    std::vector<float> pivot;
};

struct PictureList {
    float pixelsPerTile = 128;
    OrderedMap<ListedPicture> pictures;
};

constexpr int SheetSize = 2048;
// Pixels between sprites. Otherwise neighbours would show at the edges of sprites that are drawn small.
constexpr int Gap = 4;

// Copies row by row, because the sheet is usually wider than the picture and its rows are further
// apart.
void Copy(const Image& picture, Image& sheet, const IntRect& place) {
    for (int y = 0; y < picture.height; ++y) {
        const auto row = picture.pixels.begin() + static_cast<ptrdiff_t>(y) * picture.width;
        std::copy_n(row, picture.width, &sheet.At(place.x, place.y + y));
    }
}

// Places lie within a sheet of 2048 pixels, so the coordinates fit into 16 bits.
Texels TexelsOf(const IntRect& place) {
    return {0, static_cast<uint16_t>(place.x), static_cast<uint16_t>(place.y), static_cast<uint16_t>(place.Right()),
            static_cast<uint16_t>(place.Bottom())};
}

} // namespace

template<> Record<ListedPicture> Describe() {
    return {{"file", &ListedPicture::file, Field::Required}, {"pivot", &ListedPicture::pivot, Field::Required}};
}

template<> Record<PictureList> Describe() {
    return {
        {"pixelsPerTile", &PictureList::pixelsPerTile, Field::Required},
        {"pictures", &PictureList::pictures, Field::Required},
    };
}

Result<SpriteAtlas> ReadBundledPictures(const BundledAsset& asset) {
    const Result<PictureList> list = FromJson<PictureList>(asset.Text());
    if (!list)
        return Failure{list.Error()};
    const float scale = list->pixelsPerTile;
    // Written as a negation so that NaN is rejected too. The scale is a divisor below.
    if (!(scale >= 1))
        return Failure{"its pictures have no size"};

    SpriteAtlas atlas;
    std::vector<Image> images;
    RectanglePacker packer(SheetSize, SheetSize, Gap);
    for (const auto& [name, picture] : list->pictures) {
        const std::string* bytes = asset.bundle->Find(picture.file);
        Result<Image> image = bytes ? ReadPng(*bytes) : Failure{"it is missing"};
        if (!image)
            return Failure{picture.file + ": " + image.Error()};
        if (picture.pivot.size() != 2)
            return Failure{name + ": its pivot has two numbers"};
        // Packing after each insertion keeps the order: rectangle i belongs to images[i], which
        // the copying below relies on. It also shows at once when a picture doesn't fit. For the
        // third picture, two images are stored, so a count that is still 2 means that it found no
        // place.
        packer.InsertRectangle(image->width, image->height, name);
        packer.PackRectangles(false);
        if (packer.RectangleCount() == static_cast<int>(images.size()))
            return Failure{"its pictures are too large"};
        const float width = static_cast<float>(image->width);
        const float height = static_cast<float>(image->height);
        // The bounds are relative to the pivot, with y turned upwards. A picture of 64 by 128
        // pixels with the pivot {32, 96} and 128 pixels per tile gets left -0.25, bottom (96 -
        // 128) / 128 = -0.25, width 0.5 and height 1.
        atlas.sprites.push_back(
            {name,
             TexelsOf(packer.GetTextureRect(packer.RectangleCount() - 1)),
             {-picture.pivot[0] / scale, (picture.pivot[1] - height) / scale, width / scale, height / scale}});
        images.push_back(std::move(*image));
    }
    Image sheet(packer.PackedWidth(), packer.PackedHeight());
    for (size_t i = 0; i < images.size(); ++i)
        Copy(images[i], sheet, packer.GetTextureRect(static_cast<int>(i)));
    const auto texture = std::make_shared<Texture>(std::move(sheet));
    for (Sprite& sprite : atlas.sprites)
        sprite.texture = texture;
    return atlas;
}

} // namespace warren
