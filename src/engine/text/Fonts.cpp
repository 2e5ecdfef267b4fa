#include "engine/text/Fonts.h"

#include "engine/Console.h"
#include "engine/Resources.h"

#include <utility>

namespace warren {

namespace {

struct Face {
    std::string_view regular;
    std::string_view bold;
    int index;
    std::string_view language; // if set, the font is only used for this language
};

// The font files for Chinese, Japanese and Korean. These languages share characters but write them differently, so each
// file has several faces.
constexpr std::string_view EastAsian = "fonts/NotoSansCJK-Regular.ttc";
constexpr std::string_view EastAsianBold = "fonts/NotoSansCJK-Bold.ttc";
constexpr std::array<Face, 7> Faces = {{
    {"fonts/Comfortaa-Regular.ttf", "fonts/Comfortaa-Bold.ttf", 0, ""},
    {"fonts/NotoSans-Regular.ttf", "fonts/NotoSans-Bold.ttf", 0, ""},
    {"fonts/NotoSansThai-Regular.ttf", "fonts/NotoSansThai-Bold.ttf", 0, ""},
    {"fonts/NotoSansDevanagari-Regular.ttf", "fonts/NotoSansDevanagari-Bold.ttf", 0, ""},
    {EastAsian, EastAsianBold, 1, "ko"},
    {EastAsian, EastAsianBold, 2, "zh"},
    {EastAsian, EastAsianBold, 0, ""},
}};

// Cyrillic letters don't use Comfortaa: it draws them as in handwriting, with a "д" like a g and a "т" like an m.
bool IsCyrillic(char32_t character) {
    return character >= 0x400 && character < 0x530;
}

} // namespace

const Font* Fonts::FontOf(char32_t character, bool isBold, std::string_view language) {
    static_assert(Faces.size() == FaceCount);
    for (size_t i = IsCyrillic(character) ? 1 : 0; i < Faces.size(); ++i) {
        if (!Faces[i].language.empty() && Faces[i].language != language)
            continue;
        const Font* font = Open(i, isBold);
        if (font && font->Has(character))
            return font;
    }
    return Open(0, isBold);
}

const Font* Fonts::Open(size_t index, bool isBold) {
    Slot& slot = _slots[2 * index + (isBold ? 1 : 0)];
    if (!slot.font && !slot.isMissing) {
        const auto path = Resources::PathOf(isBold ? Faces[index].bold : Faces[index].regular);
        Result<std::unique_ptr<Font>> font = Font::Open(*path, Faces[index].index);
        if (font) {
            slot.font = std::move(*font);
        } else {
            slot.isMissing = true;
            Console::Write(Console::Severity::Error, font.Error());
        }
    }
    return slot.font.get();
}

const Sprite* Fonts::GlyphOf(const Font& font, uint32_t glyph, int pixelsPerEm, bool isOutline) {
    const GlyphKey key{&font, glyph, static_cast<uint16_t>(pixelsPerEm), isOutline};
    const auto [entry, isNew] = _glyphs.try_emplace(key);
    TexturePages& pages = _sprites.Pages();
    auto& [sprite, refillCount] = entry->second;
    const bool leavesNoMark = !isNew && sprite.bounds.width == 0;
    if (leavesNoMark)
        return nullptr;
    if (!isNew && !sprite.texture && pages.RefillCount(sprite.texels.page) == refillCount) {
        pages.MarkSeen(sprite.texels.page);
        return &sprite;
    }

    const Font::GlyphImage drawn = font.Draw(glyph, pixelsPerEm, isOutline);
    if (drawn.image.pixels.empty())
        return nullptr;
    const float ems = 1 / static_cast<float>(pixelsPerEm);
    if (const auto texels = pages.Add(drawn.image)) {
        sprite.texels = *texels;
        sprite.texture = nullptr;
        refillCount = pages.RefillCount(texels->page);
    } else {
        // All texture pages are in use in this frame. Gives the glyph its own texture, which is slower to draw.
        sprite = MakeSprite({}, drawn.image, static_cast<float>(pixelsPerEm));
    }
    sprite.bounds = {drawn.lowerCorner.x * ems, drawn.lowerCorner.y * ems, static_cast<float>(drawn.image.width) * ems,
                     static_cast<float>(drawn.image.height) * ems};
    return &sprite;
}

void Fonts::MarkSeen(uint32_t pages) {
    for (int i = 0; pages; ++i, pages >>= 1) {
        if (pages & 1)
            _sprites.Pages().MarkSeen(_sprites.Pages().BakedCount() + i);
    }
}

size_t Fonts::GlyphHash::operator()(const GlyphKey& key) const {
    const size_t rest = (size_t(key.glyph) << 17) | (size_t(key.pixelsPerEm) << 1) | size_t(key.isOutline);
    return std::hash<const void*>()(key.font) ^ (rest * 0x9E3779B97F4A7C15ull);
}

} // namespace warren
