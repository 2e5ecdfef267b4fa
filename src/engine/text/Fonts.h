#pragma once

#include "engine/graphics/SpriteCache.h"
#include "engine/text/Font.h"

#include <array>
#include <memory>
#include <string_view>
#include <unordered_map>

namespace warren {

// The game's fonts, which together cover all of its languages, and a cache of drawn characters.
class Fonts {
public:
    // `sprites` must outlive this object, because characters are drawn onto its texture pages.
    explicit Fonts(SpriteCache& sprites) : _sprites(sprites) {}

    // The first font that contains the character, preferring the form used in this language. If no font contains it,
    // returns the first font. Null only if font files are missing.
    const Font* FontOf(char32_t character, bool isBold, std::string_view language);

    // The sprite of a glyph, relative to its origin, in ems. Null if there is nothing to draw, as for a space. The
    // pointer stays valid, but the pixels may be overwritten if the glyph isn't drawn for a while. ForgottenCount()
    // changes then, and the caller must request the glyph again.
    const Sprite* GlyphOf(const Font& font, uint32_t glyph, int pixelsPerEm, bool isOutline);
    int ForgottenCount() const { return _sprites.Pages().RefillCount(); }

    // Callers that keep glyphs must call MarkSeen in each frame, with the texture pages of their glyphs as a bit mask.
    // PageBit returns the bit for one glyph.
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
        int refillCount = -1; // RefillCount() of the glyph's texture page when the glyph was drawn
    };
    struct Slot {
        std::unique_ptr<Font> font;
        bool isMissing = false;
    };

    const Font* Open(size_t index, bool isBold);

    static constexpr size_t FaceCount = 7;

    SpriteCache& _sprites;
    std::array<Slot, 2 * FaceCount> _slots; // regular and bold font of each face, opened when first needed
    std::unordered_map<GlyphKey, Glyph, GlyphHash> _glyphs;
};

} // namespace warren
