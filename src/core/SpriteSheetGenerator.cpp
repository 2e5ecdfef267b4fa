/*
 * Distributes pictures over sprite sheets and records where each one went. `GenerateSpriteSheets`
 * keeps a map of waiting textures; for each sheet, `TexturePacker` chooses size and positions,
 * then `WritePixels` copies the pixels and removes what it placed from the map. The next sheet
 * therefore only gets the leftovers. The maps hold pointers, so the caller's images must stay
 * alive until the sheets are written.
 */
#include "core/SpriteSheetGenerator.h"

#include "core/Benchmark.h"
#include "core/Logger.h"

#include <algorithm>
#include <optional>
#include <string_view>
#include <utility>

namespace warren::SpriteSheetGenerator {

namespace {

constexpr std::string_view LogTag = "SpriteSheetGenerator";

RectanglePacker Pack(int width, int height, int padding, const Textures& textures) {
    RectanglePacker packer(width, height, padding);
    for (const auto& [name, texture] : textures)
        packer.InsertRectangle(texture->width, texture->height, name);
    packer.PackRectangles();
    return packer;
}

// Copies the packed textures to the sheet, and removes them from `textures`.
SpriteSheet WritePixels(TexturePacker packed, Textures& textures) {
    // Only the image is moved out here. The packer beside it stays intact and is read below.
    SpriteSheet sheet{std::move(packed.texture), {}};
    for (int i = 0; i < packed.packer.RectangleCount(); ++i) {
        const IntRect& rect = packed.packer.GetTextureRect(i);
        // The name passed to `InsertRectangle` comes back as the rectangle's id and leads to the
        // picture.
        const auto texture = textures.find(rect.id);
        for (int y = 0; y < rect.height; ++y)
            std::copy_n(&texture->second->At(0, y), rect.width, &sheet.packedTexture.At(rect.x, rect.y + y));
        sheet.atlasAssets.push_back({rect.id, static_cast<float>(rect.x), static_cast<float>(rect.y),
                                     static_cast<float>(rect.width), static_cast<float>(rect.height)});
        // Comes last, because the copy above reads through this iterator. The image itself isn't
        // deleted.
        textures.erase(texture);
    }
    return sheet;
}

} // namespace

TexturePacker::TexturePacker(int maxDimension, int padding, const Textures& textures, bool square)
    : packer(Pack(maxDimension, maxDimension, padding, textures)) {
    const int count = static_cast<int>(textures.size());
    int width = maxDimension;
    int height = maxDimension;
    int smallerWidth = width;
    int smallerHeight = height;
    // If the largest sheet can't hold everything, the loop is skipped and that sheet keeps its
    // full size.
    while (packer.RectangleCount() == count) {
        // Determined before either side changes, so that only one is halved per round without
        // `square`: 1024 x 1024 becomes 1024 x 512, then 512 x 512.
        const bool isSquare = smallerWidth == smallerHeight;
        if (square || !isSquare)
            smallerWidth /= 2;
        if (square || isSquare)
            smallerHeight /= 2;
        if (smallerWidth == 0 || smallerHeight == 0)
            break;
        RectanglePacker smaller = Pack(smallerWidth, smallerHeight, padding, textures);
        if (smaller.RectangleCount() < count)
            break;
        // Accepted only now that everything fits, so `packer`, `width` and `height` always
        // describe the last size that worked.
        packer = std::move(smaller);
        width = smallerWidth;
        height = smallerHeight;
    }
    texture = Image(width, height);
}

std::vector<SpriteSheet> GenerateSpriteSheets(const Textures& textures, int maxDimension, int padding, bool square) {
    if (textures.empty())
        Logger::Warn(LogTag, "No textures were provided for packing");

    // A copy, because entries are erased from it while `textures` belongs to the caller.
    Textures waiting = textures;
    std::erase_if(waiting, [maxDimension](const auto& entry) {
        const auto& [name, texture] = entry;
        const bool isTooLarge = texture->width > maxDimension || texture->height > maxDimension;
        if (isTooLarge)
            Logger::Warn(LogTag, name + " is larger than a sheet and left out");
        return isTooLarge;
    });

    std::vector<SpriteSheet> sheets;
    while (!waiting.empty()) {
        std::optional<TexturePacker> packed;
        Benchmark::Time("Packed " + std::to_string(textures.size()) + " textures",
                        [&] { packed.emplace(maxDimension, padding, waiting, square); });
        Benchmark::Time("Wrote pixels", [&] { sheets.push_back(WritePixels(std::move(*packed), waiting)); });
    }
    return sheets;
}

} // namespace warren::SpriteSheetGenerator
