#include "Packing.h"

#include <algorithm>
#include <map>

#define STB_RECT_PACK_IMPLEMENTATION
#define STBRP_STATIC
#pragma clang diagnostic push
#pragma clang diagnostic ignored "-Wunused-function"
#include <stb/stb_rect_pack.h>
#pragma clang diagnostic pop

namespace warren {

namespace {

constexpr int Size = TexturePages::Size;
constexpr int Gap = 4; // smaller copies of a page blend neighbours
constexpr int WhiteSize = 16;

struct Rim {
    int left = 0;
    int top = 0;
    int right = 0; // outside, like the next
    int bottom = 0;
};

Rim FindRim(const Image& image) {
    Rim rim{image.width, image.height, 0, 0};
    for (int y = 0; y < image.height; ++y) {
        for (int x = 0; x < image.width; ++x) {
            if (image.At(x, y).a == 0)
                continue;
            rim = {std::min(rim.left, x), std::min(rim.top, y), std::max(rim.right, x + 1), y + 1};
        }
    }
    return rim;
}

// What reaches the edge of its drawing is meant to continue in the next one: its last pixels are repeated beyond it,
// so that no gap shows where two meet.
void Copy(const Image& image, const Rim& rim, Image& page, int left, int top) {
    const auto reach = [](bool touches) { return touches ? Gap : 0; };
    const int x0 = -reach(rim.left == 0);
    const int y0 = -reach(rim.top == 0);
    const int x1 = rim.right - rim.left + reach(rim.right == image.width);
    const int y1 = rim.bottom - rim.top + reach(rim.bottom == image.height);
    for (int y = y0; y < y1; ++y) {
        for (int x = x0; x < x1; ++x) {
            page.At(left + x, top + y) =
                image.At(std::clamp(rim.left + x, 0, image.width - 1), std::clamp(rim.top + y, 0, image.height - 1));
        }
    }
}

} // namespace

Result<SpriteSheetFile> Pack(const BakedPictures& pictures) {
    std::vector<Rim> rims;
    std::vector<stbrp_rect> waiting;
    for (const BakedPicture& picture : pictures) {
        const Rim& rim = rims.emplace_back(FindRim(picture.image));
        if (rim.right <= rim.left)
            continue; // an empty picture needs no place
        stbrp_rect& rect = waiting.emplace_back();
        rect.id = static_cast<int>(rims.size() - 1);
        rect.w = rim.right - rim.left + 2 * Gap;
        rect.h = rim.bottom - rim.top + 2 * Gap;
        if (rect.w > Size || rect.h > Size)
            return Failure{picture.folder + "/" + picture.name + " is larger than a page"};
    }

    SpriteSheetFile sheets;
    std::vector<Texels> places(pictures.size());
    do {
        const int page = static_cast<int>(sheets.pages.size());
        Image& image = sheets.pages.emplace_back(Size, Size);
        if (page == 0) {
            for (int y = 0; y < WhiteSize; ++y)
                std::fill_n(&image.At(0, y), WhiteSize, Pixel{255, 255, 255, 255});
        }
        const int top = page == 0 ? WhiteSize : 0;
        std::vector<stbrp_node> nodes(Size);
        stbrp_context context;
        stbrp_init_target(&context, Size, Size - top, nodes.data(), Size);
        stbrp_pack_rects(&context, waiting.data(), static_cast<int>(waiting.size()));
        for (const stbrp_rect& rect : waiting) {
            if (!rect.was_packed)
                continue;
            const auto index = static_cast<size_t>(rect.id);
            const int x = rect.x + Gap;
            const int y = rect.y + Gap + top;
            Copy(pictures[index].image, rims[index], image, x, y);
            places[index] = {static_cast<uint16_t>(page), static_cast<uint16_t>(x), static_cast<uint16_t>(y),
                             static_cast<uint16_t>(x + rect.w - 2 * Gap), static_cast<uint16_t>(y + rect.h - 2 * Gap)};
        }
        std::erase_if(waiting, [](const stbrp_rect& rect) { return rect.was_packed != 0; });
    } while (!waiting.empty());

    std::map<std::string, SpriteAtlas> atlases;
    for (size_t i = 0; i < pictures.size(); ++i) {
        const BakedPicture& picture = pictures[i];
        const float scale = 1.f / static_cast<float>(picture.pixelsPerTile);
        SpriteAtlas& atlas = atlases[picture.folder];
        atlas.path = picture.folder;
        Sprite& sprite = atlas.sprites.emplace_back();
        sprite.name = picture.name;
        sprite.texels = places[i];
        const Rim& rim = rims[i];
        if (rim.right > rim.left) {
            sprite.bounds = {(static_cast<float>(rim.left) - picture.pivot.x) * scale,
                             (picture.pivot.y - static_cast<float>(rim.bottom)) * scale,
                             static_cast<float>(rim.right - rim.left) * scale,
                             static_cast<float>(rim.bottom - rim.top) * scale};
        }
    }
    for (auto& [path, atlas] : atlases)
        sheets.atlases.push_back(std::move(atlas));
    return sheets;
}

} // namespace warren
