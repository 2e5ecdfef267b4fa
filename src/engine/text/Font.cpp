/*
 * Opens each font file twice, with FreeType to render glyphs and with HarfBuzz to shape text. Both
 * use the same face index, so glyph ids from shaping can be passed to Draw. Draw loads an outline,
 * thickens it on request and turns its coverage bitmap into an image. It sets the pixel size on
 * the shared face each time, so no call depends on an earlier one.
 */
#include "engine/text/Font.h"

#include <ft2build.h>
#include <hb.h>

#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_STROKER_H

namespace warren {

namespace {

// Shared by all fonts, which must therefore be used on a single thread.
FT_Library Library() {
    static const FT_Library Made = [] {
        FT_Library library = nullptr;
        FT_Init_FreeType(&library);
        return library;
    }();
    return Made;
}

void Thicken(FT_Glyph& glyph, float pixels) {
    FT_Stroker stroker = nullptr;
    if (FT_Stroker_New(Library(), &stroker) != 0)
        return;
    // FreeType expects the radius in 1/64 pixel: at 100 pixels per em, an outline of 9 pixels
    // becomes 576.
    FT_Stroker_Set(stroker, static_cast<FT_Fixed>(pixels * 64), FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
    // Keeps the outer border only, which yields a filled, larger shape. The last argument frees
    // the old glyph and puts the new one in its place.
    FT_Glyph_StrokeBorder(&glyph, stroker, false, true);
    FT_Stroker_Done(stroker);
}

Image ImageOf(const FT_Bitmap& bitmap) {
    Image image(static_cast<int>(bitmap.width), static_cast<int>(bitmap.rows));
    for (int y = 0; y < image.height; ++y) {
        for (int x = 0; x < image.width; ++x) {
            // Rows are `pitch` bytes apart, which can be more than the width.
            const uint8_t share = bitmap.buffer[y * bitmap.pitch + x];
            image.At(x, y) = {share, share, share, share};
        }
    }
    return image;
}

} // namespace

Result<std::unique_ptr<Font>> Font::Open(const std::string& file, int index) {
    std::unique_ptr<Font> font(new Font);
    if (FT_New_Face(Library(), file.c_str(), index, &font->_face) != 0)
        return Failure{"the font " + file + " can't be read"};
    hb_blob_t* blob = hb_blob_create_from_file(file.c_str());
    hb_face_t* face = hb_face_create(blob, static_cast<unsigned>(index));
    font->_shaper = hb_font_create(face);
    hb_font_set_scale(font->_shaper, UnitsPerEm, UnitsPerEm);
    // The font keeps its own reference to the face, and the face to the blob, so both can be
    // released here.
    hb_face_destroy(face);
    hb_blob_destroy(blob);

    hb_font_extents_t extents{};
    hb_font_get_h_extents(font->_shaper, &extents);
    font->_ascent = static_cast<float>(extents.ascender) / UnitsPerEm;
    // HarfBuzz counts the descender as negative: -1024 becomes a depth of 0.25.
    font->_descent = -static_cast<float>(extents.descender) / UnitsPerEm;
    return font;
}

Font::~Font() {
    hb_font_destroy(_shaper);
    if (_face)
        FT_Done_Face(_face);
}

bool Font::Has(char32_t character) const {
    return FT_Get_Char_Index(_face, character) != 0;
}

// Hinting is off, because it would change the relative widths of characters with their size.
Font::GlyphImage Font::Draw(uint32_t index, int pixelsPerEm, bool isOutline) const {
    GlyphImage drawn;
    FT_Glyph glyph = nullptr;
    if (FT_Set_Pixel_Sizes(_face, 0, static_cast<FT_UInt>(pixelsPerEm)) != 0 ||
        FT_Load_Glyph(_face, index, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP) != 0 ||
        FT_Get_Glyph(_face->glyph, &glyph) != 0)
        return drawn;
    if (isOutline)
        Thicken(glyph, OutlineWidth * static_cast<float>(pixelsPerEm));
    if (FT_Glyph_To_Bitmap(&glyph, FT_RENDER_MODE_NORMAL, nullptr, true) == 0) {
        const auto* bitmap = reinterpret_cast<const FT_BitmapGlyphRec*>(glyph);
        drawn.image = ImageOf(bitmap->bitmap);
        // `top` is the height of the upper edge above the baseline: with a top of 20 and 25 rows,
        // the lower edge is at -5.
        drawn.lowerCorner = {static_cast<float>(bitmap->left), static_cast<float>(bitmap->top - drawn.image.height)};
    }
    FT_Done_Glyph(glyph);
    return drawn;
}

} // namespace warren
