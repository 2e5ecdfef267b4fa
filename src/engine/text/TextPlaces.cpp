// Converts between byte offsets in a text and positions on the screen.
#include "engine/text/Text.h"

#include <algorithm>
#include <cmath>

namespace warren {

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
    // If the line ends inside a word, its end is the same byte as the start of the next line, where the caret would
    // appear. So this returns the position before the last character.
    return !isLast && end == (line + 1)->begin ? last : end;
}

// Links react in the whole height of the line, because a finger isn't precise.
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

} // namespace warren
