#pragma once

#include "engine/Result.h"
#include "engine/Vector.h"
#include "engine/graphics/Image.h"

#include <memory>
#include <string>

struct FT_FaceRec_; // NOLINT(readability-identifier-naming): named by its library
struct hb_font_t;

namespace warren {

// One face of a font file. All lengths are in ems, y growing upwards from the baseline.
class Font {
public:
    // A file may hold several faces.
    static Result<std::unique_ptr<Font>> Open(const std::string& file, int index);
    Font(const Font&) = delete;
    Font& operator=(const Font&) = delete;
    ~Font();

    bool Has(char32_t character) const;
    float Ascent() const { return _ascent; }
    float Descent() const { return _descent; } // below the baseline, positive

    // For shaping. Its positions count UnitsPerEm.
    hb_font_t* Shaper() const { return _shaper; }
    static constexpr int UnitsPerEm = 4096;

    struct GlyphImage {
        Image image;         // white; empty for a space
        Vector2 lowerCorner; // in pixels from where the glyph stands
    };

    // An outline is the glyph made fatter all around, to lie behind it.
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
