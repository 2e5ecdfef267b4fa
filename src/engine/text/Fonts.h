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

    // In ems from where the glyph stands. Null for what leaves no mark. It stays where it is, but its pixels may give
    // way to other letters when it isn't drawn for a while: then `ForgottenCount` grows, and it must be asked for
    // again.
    const Sprite* GlyphOf(const Font& font, uint32_t glyph, int pixelsPerEm, bool isOutline);
    int ForgottenCount() const { return _sprites.Pages().RefillCount(); }

    // For letters that are drawn again without being asked for: the pages on which they lie, as bits.
    uint32_t PageBit(const Sprite& glyph) const {
        return glyph.texture ? 0 : 1u << (glyph.texels.page - _sprites.Pages().BakedCount());
    }
    void MarkSeen(uint32_t pages);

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
    struct Glyph {
        Sprite sprite;
        int refillCount = -1; // of its page when it was drawn there
    };
    struct Slot {
        std::unique_ptr<Font> font;
        bool isMissing = false;
    };

    const Font* Open(size_t index, bool isBold);

    static constexpr size_t FaceCount = 7;

    SpriteCache& _sprites;
    std::array<Slot, 2 * FaceCount> _slots; // opened when first needed
    std::unordered_map<GlyphKey, Glyph, GlyphHash> _glyphs;
};

} // namespace warren
