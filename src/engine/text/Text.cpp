/*
 * Sets a text and draws it. Set runs the layout once per change and drops the rendered glyphs.
 * Draw reuses the sprite pointers of earlier frames and calls DrawGlyphs to request them again
 * when the scale changes or Fonts has overwritten pixels.
 */
#include "engine/text/Text.h"

#include "engine/text/Fonts.h"
#include "engine/text/Markup.h"

#include <algorithm>
#include <cmath>

namespace warren {

namespace {

// Rounds up to one of a few sizes, so that a zooming camera doesn't need newly rendered characters in every frame.
int PixelsPerEm(float pixels) {
    constexpr float Smallest = 8;
    constexpr float Largest = 160;
    const float wanted = std::clamp(std::ceil(pixels), Smallest, Largest);
    // Larger sizes have wider steps: 33.2 is first rounded up to 34, then to 36, the next multiple
    // of 4.
    const float step = wanted <= 32 ? 2 : wanted <= 64 ? 4 : wanted <= 128 ? 8 : 16;
    return static_cast<int>(std::ceil(wanted / step) * step);
}

} // namespace

void Text::Set(std::string_view text, const TextStyle& style) {
    if (text == _source && style == _style)
        return;
    _source = text;
    _style = style;
    // Text without tags becomes a single default span, so Shape handles both kinds alike.
    Markup markup;
    if (style.isRich)
        markup = Markup::Parse(text);
    else
        markup = {std::string(text), {Markup::Span{}}};
    _text = markup.text;
    _glyphs.clear();
    _lines.clear();
    _links.clear();
    // Makes the next Draw with a nonzero scale render the new glyphs, which have no letter sprites
    // yet.
    _pixelsPerUnit = 0;
    Shape(markup);
    BreakLines();
    PlaceLines();
}

std::string_view Text::Line(int index) const {
    // The index must be in range. The result points into `_text`, so it is only valid until the
    // text changes.
    const LineRange line = _lines[static_cast<size_t>(index)];
    return std::string_view(_text).substr(line.begin, line.end - line.begin);
}

void Text::DrawGlyphs(float pixelsPerUnit) {
    _pixelsPerUnit = pixelsPerUnit;
    _texturePages = 0;
    for (Glyph& glyph : _glyphs) {
        if (!glyph.font)
            continue;
        const int pixels = PixelsPerEm(glyph.size * pixelsPerUnit);
        glyph.sprite = _fonts.GlyphOf(*glyph.font, glyph.id, pixels, false);
        glyph.outline = _style.outline ? _fonts.GlyphOf(*glyph.font, glyph.id, pixels, true) : nullptr;
        for (const Sprite* letter : {glyph.sprite, glyph.outline})
            _texturePages |= letter ? _fonts.PageBit(*letter) : 0;
    }
    // Read after the loop, since requesting glyphs may itself change the count. An older value
    // would make the next Draw render everything again.
    _forgottenCount = _fonts.ForgottenCount();
}

void Text::Draw(DrawList& list, const Transform2D& place, DrawOrder order, float pixelsPerUnit, Color tint,
                std::optional<Color> color, bool isForAll) {
    // If nothing changed, GlyphOf isn't called, so the pages must be marked here to keep their
    // pixels.
    if (pixelsPerUnit != _pixelsPerUnit || _forgottenCount != _fonts.ForgottenCount())
        DrawGlyphs(pixelsPerUnit);
    else
        _fonts.MarkSeen(_texturePages);
    const auto placeOf = [&](const Glyph& glyph) {
        return place * Transform2D::Of(glyph.position, 0, {glyph.size, glyph.size});
    };
    // Adds all outlines before the first letter, so that none comes after a neighbouring letter it
    // overlaps.
    for (const Glyph& glyph : _glyphs) {
        if (glyph.outline)
            list.Add(*glyph.outline, placeOf(glyph), order, *_style.outline * tint);
    }
    const Color usual = color.value_or(_style.color);
    for (const Glyph& glyph : _glyphs) {
        // Sprites from tags are multiplied by White, so only the tint affects them.
        const Color own = isForAll ? usual : glyph.color.value_or(usual);
        if (glyph.sprite)
            list.Add(*glyph.sprite, placeOf(glyph), order, (glyph.font ? own : White) * tint);
    }
}

} // namespace warren
