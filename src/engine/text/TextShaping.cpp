// Text shaping: converts characters to glyphs, in the order of the text.
#include "engine/text/Fonts.h"
#include "engine/text/LineEnd.h"
#include "engine/text/Markup.h"
#include "engine/text/Text.h"

#include <algorithm>
#include <hb.h>
#include <unicode/uscript.h>
#include <unicode/utf8.h>

namespace warren {

namespace {

char32_t TakeCharacter(std::string_view text, size_t& at) {
    auto index = static_cast<int32_t>(at);
    UChar32 character = 0;
    U8_NEXT_OR_FFFD(text.data(), index, static_cast<int32_t>(text.size()), character);
    at = static_cast<size_t>(index);
    return static_cast<char32_t>(character);
}

// Whether the character belongs to no particular script, like spaces, digits, punctuation and accents. Such characters
// use the font of the characters before them.
bool IsOfNoScript(char32_t character) {
    UErrorCode error = U_ZERO_ERROR;
    const UScriptCode script = uscript_getScript(static_cast<UChar32>(character), &error);
    return script == USCRIPT_COMMON || script == USCRIPT_INHERITED;
}

struct FontRun {
    const Font* font;
    size_t begin;
    size_t end;
};

// Splits the text into runs of characters with the same font.
template<class FontOf>
std::vector<FontRun> RunsBetween(std::string_view text, size_t begin, size_t end, const FontOf& fontOf) {
    std::vector<FontRun> runs;
    for (size_t at = begin; at < end;) {
        const size_t first = at;
        const char32_t character = TakeCharacter(text, at);
        const Font* current = runs.empty() ? nullptr : runs.back().font;
        const bool staysSame =
            current && (IsLineEnd(text[first]) || (IsOfNoScript(character) && current->Has(character)));
        const Font* font = staysSame ? current : fontOf(character);
        if (runs.empty() || font != current)
            runs.push_back({font, first, first});
        runs.back().end = at;
    }
    return runs;
}

} // namespace

void Text::Shape(const Markup& markup) {
    for (size_t i = 0; i < markup.spans.size(); ++i) {
        const Markup::Span& span = markup.spans[i];
        const size_t end = i + 1 < markup.spans.size() ? markup.spans[i + 1].begin : _text.size();
        const float size = _style.size * span.style.size;
        if (!span.style.link.empty())
            _links.push_back({static_cast<uint32_t>(span.begin), static_cast<uint32_t>(end), span.style.link});
        if (!span.sprite.empty()) {
            AddSprite(span.sprite, span.begin, size);
            continue;
        }
        const bool isBold = _style.isBold || span.style.isBold;
        const auto fontOf = [&](char32_t character) { return _fonts.FontOf(character, isBold, _style.language); };
        for (const FontRun& run : RunsBetween(_text, span.begin, end, fontOf)) {
            if (run.font)
                ShapeRun(_text, run.begin, run.end, *run.font, size, span.style.color);
        }
    }
}

void Text::ShapeRun(std::string_view text, size_t begin, size_t end, const Font& font, float size,
                    std::optional<Color> color) {
    hb_buffer_t* buffer = hb_buffer_create();
    hb_buffer_add_utf8(buffer, text.data(), static_cast<int>(text.size()), static_cast<unsigned>(begin),
                       static_cast<int>(end - begin));
    hb_buffer_guess_segment_properties(buffer);
    hb_buffer_set_language(buffer, hb_language_from_string(_style.language.c_str(), -1));
    hb_buffer_set_direction(buffer, HB_DIRECTION_LTR);

    // Turns ligatures off in text fields, because the caret must fit between any two characters.
    constexpr hb_feature_t NoLigatures = {HB_TAG('l', 'i', 'g', 'a'), 0, HB_FEATURE_GLOBAL_START,
                                          HB_FEATURE_GLOBAL_END};
    hb_shape(font.Shaper(), buffer, &NoLigatures, _style.isWritten ? 1 : 0);

    unsigned count = 0;
    const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer, &count);
    const hb_glyph_position_t* positions = hb_buffer_get_glyph_positions(buffer, &count);
    const float scale = size / Font::UnitsPerEm;
    for (unsigned i = 0; i < count; ++i) {
        Glyph& glyph = _glyphs.emplace_back();
        glyph.font = &font;
        glyph.id = infos[i].codepoint;
        glyph.begin = infos[i].cluster;
        glyph.size = size;
        glyph.color = color;
        glyph.position = {static_cast<float>(positions[i].x_offset) * scale,
                          static_cast<float>(positions[i].y_offset) * scale};
        if (!IsLineEnd(text[glyph.begin]))
            glyph.advance = static_cast<float>(positions[i].x_advance) * scale;
        else
            glyph.font = nullptr;
        if (HasTooManyMarks())
            _glyphs.pop_back();
    }
    hb_buffer_destroy(buffer);
}

// True if a character has more than three combining marks. No language needs that many, and dozens of them in a
// player's name would cover half the screen.
bool Text::HasTooManyMarks() const {
    constexpr size_t MostMarks = 3;
    return _glyphs.size() > MostMarks &&
           std::all_of(_glyphs.end() - MostMarks - 1, _glyphs.end(),
                       [](const Glyph& glyph) { return glyph.font && glyph.advance == 0; });
}

void Text::AddSprite(std::string_view name, size_t begin, float size) {
    const size_t slash = name.rfind('/');
    const Sprite* sprite =
        slash == name.npos ? nullptr : _fonts.Sprites().Find(name.substr(0, slash), name.substr(slash + 1));
    Glyph& glyph = _glyphs.emplace_back();
    glyph.begin = static_cast<uint32_t>(begin);
    if (!sprite || sprite->bounds.height <= 0)
        return;
    // Makes the sprite as high as the text, and places it slightly below the baseline.
    const Rect& bounds = sprite->bounds;
    glyph.size = size / bounds.height;
    glyph.advance = bounds.width * glyph.size;
    glyph.position = {-bounds.x * glyph.size, -bounds.y * glyph.size - 0.15f * size};
    glyph.sprite = sprite;
}

} // namespace warren
