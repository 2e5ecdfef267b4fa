#pragma once

#include "engine/graphics/SpriteCache.h"
#include "engine/text/Font.h"

#include <array>
#include <memory>
#include <string_view>
#include <unordered_map>

namespace warren {

// The fonts of the game, which together have the letters of all its languages, and the pictures of the letters that
// were drawn.
class Fonts {
public:
    // The sprites must live longer: letters are kept on their pages.
    explicit Fonts(SpriteCache& sprites) : _sprites(sprites) {}

    // The first font that has the letter, in the shape that the language gives it; the first of all when none has.
    // Null only when the fonts are missing.
    const Font* FontOf(char32_t character, bool isBold, std::string_view language);

    // In ems from where the glyph stands. Null for what leaves no mark. It stays where it is.
    const Sprite* GlyphOf(const Font& font, uint32_t glyph, int pixelsPerEm, bool isOutline);

    const SpriteCache& Sprites() const { return _sprites; }

private:
    struct GlyphKey {
        const Font* font;
        uint32_t glyph;
        uint16_t pixelsPerEm;
        bool isOutline;

        friend bool operator==(const GlyphKey&, const GlyphKey&) = default;
    };
    struct GlyphHash {
        size_t operator()(const GlyphKey& key) const;
    };
    struct Slot {
        std::unique_ptr<Font> font;
        bool isMissing = false;
    };

    const Font* Open(size_t index, bool isBold);

    static constexpr size_t FaceCount = 7;

    SpriteCache& _sprites;
    std::array<Slot, 2 * FaceCount> _slots; // opened when first needed
    std::unordered_map<GlyphKey, Sprite, GlyphHash> _glyphs;
};

} // namespace warren
