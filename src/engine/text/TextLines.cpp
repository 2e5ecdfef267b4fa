// Line breaking, and the positions of lines and characters.
#include "engine/text/LineEnd.h"
#include "engine/text/Text.h"

#include <unicode/brkiter.h>
#include <unicode/uchar.h>
#include <unicode/uscript.h>
#include <unicode/utext.h>
#include <unicode/utf8.h>

#include <algorithm>
#include <memory>

namespace warren {

namespace {

// Makes Japanese lines break between phrases. Japanese has no spaces, so this makes it easier to read.
std::string BreakLocale(const std::string& language) {
    return language == "ja" ? "ja@lw=phrase" : language;
}

// Whether a line break here would split a word. Korean lines end at spaces only, although they could end anywhere. In
// Japanese, hiragana belong to the word before them, unless that word ends with a particle.
bool IsInWord(std::string_view text, int32_t at, const std::string& language) {
    const auto length = static_cast<int32_t>(text.size());
    if (at == length || text[at - 1] == ' ' || IsLineEnd(text[at - 1]))
        return false;
    if (language != "ja")
        return language == "ko";
    UErrorCode error = U_ZERO_ERROR;
    UChar32 before = 0;
    UChar32 after = 0;
    int32_t next = at;
    U8_NEXT(text.data(), next, length, after);
    U8_PREV(text.data(), 0, at, before);
    constexpr std::u32string_view Particles = U"をはがにでともへのやねよて";
    const bool endsWord = !u_isalpha(before) || Particles.find(static_cast<char32_t>(before)) != Particles.npos;
    return !endsWord && uscript_getScript(after, &error) == USCRIPT_HIRAGANA;
}

// The byte offsets at which a line may end, including the end of the text.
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
            if (!IsInWord(text, static_cast<int32_t>(end), language))
                breaks.push_back(end);
        }
    }
    utext_close(source);
    if (breaks.empty() && !text.empty())
        breaks.push_back(static_cast<uint32_t>(text.size()));
    return breaks;
}

// The end of the line without trailing spaces and line breaks.
uint32_t EndOfWords(std::string_view text, uint32_t begin, uint32_t end) {
    while (end > begin && (text[end - 1] == ' ' || IsLineEnd(text[end - 1])))
        --end;
    return end;
}

// Texts with more lines than this aren't balanced (see NarrowestWidth).
constexpr size_t MostBalancedLines = 5;

// Balances centred lines: finds the smallest width for which the text needs no more lines. Otherwise the last line
// might consist of a single word.
template<class IsEnough> float NarrowestWidth(float width, const IsEnough& isEnough) {
    constexpr int Steps = 6;
    float tooNarrow = 0;
    for (int i = 0; i < Steps; ++i) {
        const float middle = (tooNarrow + width) / 2;
        (isEnough(middle) ? width : tooNarrow) = middle;
    }
    return width;
}

} // namespace

// Puts as many words into each line as fit. A word that is too long gets its own line.
void Text::BreakLines() {
    const std::vector<uint32_t> breaks = BreaksOf(_text, _style.language);
    const auto breakTo = [&](float width) {
        _lines.clear();
        LineRange line;
        for (const uint32_t at : breaks) {
            if (width > 0 && line.end > line.begin && WidthOf({line.begin, at}) > width) {
                _lines.push_back(line);
                line.begin = line.end;
            }
            line.end = at;
            if (_style.isWritten && width > 0)
                BreakWord(line);
            if (IsLineEnd(_text[at - 1])) {
                _lines.push_back(line);
                line.begin = at;
            }
        }
        if (line.end > line.begin || _style.isWritten)
            _lines.push_back(line);
        return _lines.size();
    };
    const size_t count = breakTo(_style.width);
    if (_style.align == TextAlign::Center && !_style.isWritten && count > 1 && count <= MostBalancedLines)
        breakTo(NarrowestWidth(_style.width, [&](float width) { return breakTo(width) <= count; }));
    for (LineRange& each : _lines)
        each.end = EndOfWords(_text, each.begin, each.end);
}

// In text fields, splits words that are wider than a line.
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

float Text::WidthOf(LineRange line) const {
    const uint32_t end = EndOfWords(_text, line.begin, line.end);
    float width = 0;
    for (const Glyph& glyph : _glyphs) {
        if (glyph.begin >= line.begin && glyph.begin < end)
            width += glyph.advance;
    }
    return width;
}

void Text::PlaceLines() {
    _size = {};
    std::vector<float> widths;
    for (const LineRange& line : _lines)
        _size.x = std::max(_size.x, widths.emplace_back(WidthOf(line)));

    auto next = _glyphs.begin(); // glyphs are sorted by their position in the text
    for (size_t i = 0; i < _lines.size(); ++i) {
        const uint32_t end = i + 1 < _lines.size() ? _lines[i + 1].begin : static_cast<uint32_t>(_text.size());
        const auto first = next;
        next = std::find_if(first, _glyphs.end(), [end](const Glyph& glyph) { return glyph.begin >= end; });
        AddBelow(_lines[i], widths[i], {first, next});
    }
    const Vector2 fromMiddle = {-_size.x / 2, _size.y / 2};
    for (Glyph& glyph : _glyphs)
        glyph.position = glyph.position + fromMiddle;
    for (LineRange& line : _lines)
        line.start = line.start + fromMiddle;
}

// Places a line below the previous ones. The line is as high as its highest characters.
void Text::AddBelow(LineRange& line, float width, std::span<Glyph> glyphs) {
    float ascent = 0.9f * _style.size;
    float descent = 0.25f * _style.size;
    for (const Glyph& glyph : glyphs) {
        if (glyph.font) {
            ascent = std::max(ascent, glyph.font->Ascent() * glyph.size);
            descent = std::max(descent, glyph.font->Descent() * glyph.size);
        }
    }
    const float room = _size.x - width;
    const float left = _style.align == TextAlign::Left ? 0 : _style.align == TextAlign::Center ? room / 2 : room;
    float x = left;
    for (Glyph& glyph : glyphs) {
        glyph.position = glyph.position + Vector2{x, -_size.y - ascent};
        x += glyph.advance;
    }
    line.start = {left, -_size.y - (ascent + descent) / 2};
    line.height = ascent + descent;
    _size.y += line.height;
}

} // namespace warren
