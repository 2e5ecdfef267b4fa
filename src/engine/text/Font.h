#pragma once

#include "engine/Result.h"
#include "engine/Vector.h"
#include "engine/graphics/Image.h"

#include <memory>
#include <string>

struct FT_FaceRec_; // NOLINT(readability-identifier-naming): named by its library
struct hb_font_t;

namespace warren {

// One face of a font file. All lengths are relative to the font size (1 em). y grows upwards from the baseline.
class Font {
public:
    // `index` selects a face, since a file may contain several.
    static Result<std::unique_ptr<Font>> Open(const std::string& file, int index);
    Font(const Font&) = delete;
    Font& operator=(const Font&) = delete;
    ~Font();

    bool Has(char32_t character) const;
    float Ascent() const { return _ascent; }
    float Descent() const { return _descent; } // depth below the baseline, as a positive number

    // The font for text shaping. Its lengths are in 1/UnitsPerEm of an em.
    hb_font_t* Shaper() const { return _shaper; }
    static constexpr int UnitsPerEm = 4096;

    struct GlyphImage {
        Image image;         // the character in white; empty for a space
        Vector2 lowerCorner; // in pixels, relative to the glyph's origin on the baseline
    };

    // `isOutline` draws the glyph thicker, to be placed behind the normal one.
    GlyphImage Draw(uint32_t glyph, int pixelsPerEm, bool isOutline) const;
    static constexpr float OutlineWidth = 0.09f;

private:
    Font() = default;

    FT_FaceRec_* _face = nullptr;
    hb_font_t* _shaper = nullptr;
    float _ascent = 0;
    float _descent = 0;
};

} // namespace warren
