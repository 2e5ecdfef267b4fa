#include "engine/text/Text.h"

#include "engine/text/Fonts.h"
#include "engine/text/Markup.h"

#include <hb.h>
#include <unicode/brkiter.h>
#include <unicode/uscript.h>
#include <unicode/utext.h>
#include <unicode/utf8.h>

#include <algorithm>
#include <cmath>
#include <memory>

namespace warren {

namespace {

char32_t TakeCharacter(std::string_view text, size_t& at) {
    auto index = static_cast<int32_t>(at);
    UChar32 character = 0;
    U8_NEXT_OR_FFFD(text.data(), index, static_cast<int32_t>(text.size()), character);
    at = static_cast<size_t>(index);
    return static_cast<char32_t>(character);
}

// Spaces, digits, points and accents, which take on the look of the letters before them.
bool IsOfNoScript(char32_t character) {
    UErrorCode error = U_ZERO_ERROR;
    const UScriptCode script = uscript_getScript(static_cast<UChar32>(character), &error);
    return script == USCRIPT_COMMON || script == USCRIPT_INHERITED;
}

bool IsLineEnd(char character) {
    return character == '\n' || character == '\r';
}

// Japanese has no spaces, and is read more easily when its phrases stay whole.
std::string BreakLocale(const std::string& language) {
    return language == "ja" ? "ja@lw=phrase" : language;
}

// Where a line may end, in bytes; the end of the text included.
std::vector<uint32_t> BreaksOf(std::string_view text, const std::string& language) {
    std::vector<uint32_t> breaks;
    UErrorCode error = U_ZERO_ERROR;
    const std::unique_ptr<icu::BreakIterator> iterator(
        icu::BreakIterator::createLineInstance(icu::Locale(BreakLocale(language).c_str()), error));
    UText* source = utext_openUTF8(nullptr, text.data(), static_cast<int64_t>(text.size()), &error);
    if (U_SUCCESS(error)) {
        iterator->setText(source, error);
        for (int32_t at = iterator->next(); at != icu::BreakIterator::DONE; at = iterator->next()) {
            const auto end = static_cast<uint32_t>(at);
            // Korean may break anywhere, but has spaces for it.
            if (language != "ko" || end == text.size() || text[end - 1] == ' ' || IsLineEnd(text[end - 1]))
                breaks.push_back(end);
        }
    }
    utext_close(source);
    if (breaks.empty() && !text.empty())
        breaks.push_back(static_cast<uint32_t>(text.size()));
    return breaks;
}

// Few sizes, so that a camera that zooms doesn't ask for new letters in every frame. A letter is never enlarged.
int PixelsPerEm(float pixels) {
    constexpr float Smallest = 8;
    constexpr float Largest = 160;
    const float wanted = std::clamp(std::ceil(pixels), Smallest, Largest);
    const float step = wanted <= 32 ? 2 : wanted <= 64 ? 4 : wanted <= 128 ? 8 : 16;
    return static_cast<int>(std::ceil(wanted / step) * step);
}

} // namespace

void Text::Set(std::string_view text, const TextStyle& style) {
    if (text == _source && style == _style)
        return;
    _source = text;
    _style = style;
    Markup markup;
    if (style.isRich)
        markup = Markup::Parse(text);
    else
        markup = {std::string(text), {Markup::Span{}}};
    _text = markup.text;
    _glyphs.clear();
    _lines.clear();
    _links.clear();
    _pixelsPerUnit = 0;
    Shape(markup);
    BreakLines();
    PlaceLines();
}

std::string_view Text::Line(int index) const {
    const LineRange line = _lines[static_cast<size_t>(index)];
    return std::string_view(_text).substr(line.begin, line.end - line.begin);
}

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
        const Font* font = nullptr;
        size_t runBegin = span.begin;
        for (size_t at = span.begin; at < end;) {
            const size_t begin = at;
            const char32_t character = TakeCharacter(_text, at);
            if (font && (IsLineEnd(_text[begin]) || (IsOfNoScript(character) && font->Has(character))))
                continue;
            const Font* next = _fonts.FontOf(character, isBold, _style.language);
            if (font && next != font) {
                ShapeRun(_text, runBegin, begin, *font, size, span.style.color);
                runBegin = begin;
            }
            font = next;
        }
        if (font)
            ShapeRun(_text, runBegin, end, *font, size, span.style.color);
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
    constexpr hb_feature_t NoLigatures = {HB_TAG('l', 'i', 'g', 'a'), 0, HB_FEATURE_GLOBAL_START,
                                          HB_FEATURE_GLOBAL_END}; // the caret stands between any two letters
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
    }
    hb_buffer_destroy(buffer);
}

void Text::AddSprite(std::string_view name, size_t begin, float size) {
    const size_t slash = name.rfind('/');
    const Sprite* sprite =
        slash == name.npos ? nullptr : _fonts.Sprites().Find(name.substr(0, slash), name.substr(slash + 1));
    Glyph& glyph = _glyphs.emplace_back();
    glyph.begin = static_cast<uint32_t>(begin);
    if (!sprite || sprite->bounds.height <= 0)
        return;
    // As high as a line, standing a little below it.
    const Rect& bounds = sprite->bounds;
    glyph.size = size / bounds.height;
    glyph.advance = bounds.width * glyph.size;
    glyph.position = {-bounds.x * glyph.size, -bounds.y * glyph.size - 0.15f * size};
    glyph.sprite = sprite;
}

// As many words to a line as fit. A word that is too long has a line to itself.
void Text::BreakLines() {
    LineRange line;
    for (const uint32_t at : BreaksOf(_text, _style.language)) {
        if (_style.width > 0 && line.end > line.begin && WidthOf({line.begin, at}) > _style.width) {
            _lines.push_back(line);
            line.begin = line.end;
        }
        line.end = at;
        if (_style.isWritten && _style.width > 0)
            BreakWord(line);
        if (IsLineEnd(_text[at - 1])) {
            _lines.push_back(line);
            line.begin = at;
        }
    }
    if (line.end > line.begin || _style.isWritten)
        _lines.push_back(line);
    for (LineRange& each : _lines) {
        while (each.end > each.begin && (_text[each.end - 1] == ' ' || IsLineEnd(_text[each.end - 1])))
            --each.end;
    }
}

// Ends lines inside a word that alone is wider than they may be.
void Text::BreakWord(LineRange& line) {
    if (WidthOf(line) <= _style.width)
        return;
    float width = 0;
    for (const Glyph& glyph : _glyphs) {
        if (glyph.begin < line.begin || glyph.begin >= line.end)
            continue;
        width += glyph.advance;
        if (width > _style.width && glyph.begin > line.begin && _text[glyph.begin] != ' ') {
            _lines.push_back({line.begin, glyph.begin});
            line.begin = glyph.begin;
            width = glyph.advance;
        }
    }
}

// Without the spaces at its end.
float Text::WidthOf(LineRange line) const {
    while (line.end > line.begin && (_text[line.end - 1] == ' ' || IsLineEnd(_text[line.end - 1])))
        --line.end;
    float width = 0;
    for (const Glyph& glyph : _glyphs) {
        if (glyph.begin >= line.begin && glyph.begin < line.end)
            width += glyph.advance;
    }
    return width;
}

void Text::PlaceLines() {
    _size = {};
    std::vector<float> widths;
    for (const LineRange& line : _lines)
        _size.x = std::max(_size.x, widths.emplace_back(WidthOf(line)));

    // From the top; the glyphs are in the order of the text.
    size_t next = 0;
    for (size_t i = 0; i < _lines.size(); ++i) {
        const uint32_t end = i + 1 < _lines.size() ? _lines[i + 1].begin : static_cast<uint32_t>(_text.size());
        const size_t first = next;
        float ascent = 0.9f * _style.size;
        float descent = 0.25f * _style.size;
        for (; next < _glyphs.size() && _glyphs[next].begin < end; ++next) {
            const Glyph& glyph = _glyphs[next];
            if (glyph.font) {
                ascent = std::max(ascent, glyph.font->Ascent() * glyph.size);
                descent = std::max(descent, glyph.font->Descent() * glyph.size);
            }
        }
        const float room = _size.x - widths[i];
        const float left = _style.align == TextAlign::Left ? 0 : _style.align == TextAlign::Center ? room / 2 : room;
        float x = left;
        for (size_t g = first; g < next; ++g) {
            _glyphs[g].position = _glyphs[g].position + Vector2{x, -_size.y - ascent};
            x += _glyphs[g].advance;
        }
        _lines[i].start = {left, -_size.y - (ascent + descent) / 2};
        _lines[i].height = ascent + descent;
        _size.y += ascent + descent;
    }
    const Vector2 fromMiddle = {-_size.x / 2, _size.y / 2};
    for (Glyph& glyph : _glyphs)
        glyph.position = glyph.position + fromMiddle;
    for (LineRange& line : _lines)
        line.start = line.start + fromMiddle;
}

Vector2 Text::CaretAt(size_t byte) const {
    const auto behind = std::ranges::upper_bound(_lines, byte, {}, &LineRange::begin);
    if (behind == _lines.begin())
        return {};
    const LineRange& line = *(behind - 1);
    Vector2 caret = line.start;
    for (const Glyph& glyph : _glyphs) {
        if (glyph.begin >= line.begin && glyph.begin < byte)
            caret.x += glyph.advance;
    }
    return caret;
}

std::vector<Rect> Text::PartsBetween(size_t begin, size_t end) const {
    std::vector<Rect> parts;
    for (size_t i = 0; i < _lines.size(); ++i) {
        const LineRange& line = _lines[i];
        const size_t lineEnd = i + 1 < _lines.size() ? line.end : _text.size();
        Rect part{line.start.x, line.start.y - line.height / 2, 0, line.height};
        for (const Glyph& glyph : _glyphs) {
            if (glyph.begin < line.begin || glyph.begin >= std::min(end, lineEnd))
                continue;
            (glyph.begin < begin ? part.x : part.width) += glyph.advance;
        }
        if (part.width > 0)
            parts.push_back(part);
    }
    return parts;
}

size_t Text::ByteAt(Vector2 point) const {
    const auto line =
        std::ranges::min_element(_lines, {}, [&](const LineRange& each) { return std::abs(each.start.y - point.y); });
    if (line == _lines.end())
        return 0;
    const bool isLast = line + 1 == _lines.end();
    const size_t end = isLast ? _text.size() : line->end;
    size_t last = line->begin;
    float x = line->start.x;
    for (const Glyph& glyph : _glyphs) {
        if (glyph.begin < line->begin || glyph.begin >= end)
            continue;
        if (point.x < x + glyph.advance / 2)
            return glyph.begin;
        x += glyph.advance;
        last = glyph.begin;
    }
    // Behind a line that ends inside a word is before the next line.
    return !isLast && end == (line + 1)->begin ? last : end;
}

// A finger is no needle: the whole height of the line counts.
std::string_view Text::LinkAt(Vector2 place) const {
    for (const Link& link : _links) {
        for (const Glyph& glyph : _glyphs) {
            const Vector2 from = place - glyph.position;
            if (glyph.begin >= link.begin && glyph.begin < link.end && from.x >= 0 && from.x < glyph.advance &&
                from.y >= -0.3f * _style.size && from.y < _style.size)
                return link.id;
        }
    }
    return {};
}

void Text::DrawGlyphs(float pixelsPerUnit) {
    _pixelsPerUnit = pixelsPerUnit;
    _letterPages = 0;
    for (Glyph& glyph : _glyphs) {
        if (!glyph.font)
            continue;
        const int pixels = PixelsPerEm(glyph.size * pixelsPerUnit);
        glyph.sprite = _fonts.GlyphOf(*glyph.font, glyph.id, pixels, false);
        glyph.outline = _style.outline ? _fonts.GlyphOf(*glyph.font, glyph.id, pixels, true) : nullptr;
        for (const Sprite* letter : {glyph.sprite, glyph.outline})
            _letterPages |= letter ? _fonts.PageBit(*letter) : 0;
    }
    _forgottenCount = _fonts.ForgottenCount();
}

void Text::Draw(DrawList& list, const Transform2D& place, DrawOrder order, float pixelsPerUnit, Color tint,
                std::optional<Color> color) {
    if (pixelsPerUnit != _pixelsPerUnit || _forgottenCount != _fonts.ForgottenCount())
        DrawGlyphs(pixelsPerUnit);
    else
        _fonts.MarkSeen(_letterPages);
    const auto placeOf = [&](const Glyph& glyph) {
        return place * Transform2D::Of(glyph.position, 0, {glyph.size, glyph.size});
    };
    for (const Glyph& glyph : _glyphs) {
        if (glyph.outline)
            list.Add(*glyph.outline, placeOf(glyph), order, *_style.outline * tint);
    }
    for (const Glyph& glyph : _glyphs) {
        if (glyph.sprite)
            list.Add(*glyph.sprite, placeOf(glyph), order,
                     (glyph.font ? glyph.color.value_or(color.value_or(_style.color)) : White) * tint);
    }
}

} // namespace warren
