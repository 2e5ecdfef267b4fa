#pragma once

#include "engine/graphics/DrawList.h"
#include "engine/text/Font.h"

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace warren {

class Fonts;
struct Markup;

enum class TextAlign : uint8_t { Left, Center, Right };

struct TextStyle {
    float size = 1;  // font size (1 em), in the units in which the text is drawn
    float width = 0; // maximum line width; with 0, lines only end at line breaks in the text
    TextAlign align = TextAlign::Center;
    bool isBold = false;
    bool isRich = false;    // parses tags (see Markup.h); must be false for texts by players
    bool isWritten = false; // for text fields: keeps an empty last line, and breaks words that are longer than a line
    Color color = White;
    std::optional<Color> outline = {}; // colour of the outline around each character
    std::string language = "en";       // determines line breaks, and the form of some characters

    friend bool operator==(const TextStyle&, const TextStyle&) = default;
};

// A text that is laid out once and can be drawn in each frame. Its characters are rendered for the size in pixels at
// which they appear, so they are sharp at any size.
class Text {
public:
    explicit Text(Fonts& fonts) : _fonts(fonts) {}

    // Does nothing if the text and the style are unchanged.
    void Set(std::string_view text, const TextStyle& style);

    Vector2 Size() const { return _size; }
    int LineCount() const { return static_cast<int>(_lines.size()); }
    std::string_view Line(int index) const; // without tags

    // The id of the link at this point, relative to the centre of the text. Empty if there is none.
    std::string_view LinkAt(Vector2 place) const;

    // Three functions for text fields. Points are relative to the centre of the text. CaretAt returns the left edge of
    // the character that begins at this byte, at half the height of its line. ByteAt returns the caret's byte offset
    // for a point. PartsBetween returns the area of a selection, with one rectangle per line.
    Vector2 CaretAt(size_t byte) const;
    size_t ByteAt(Vector2 point) const;
    std::vector<Rect> PartsBetween(size_t begin, size_t end) const;

    // Draws the text with its centre at the origin of `place`. `color` replaces the style's colour and, with
    // `isForAll`, also the colours set by tags. Sprites keep their colours. Allocates memory only if characters must be
    // rendered anew.
    void Draw(DrawList& list, const Transform2D& place, DrawOrder order, float pixelsPerUnit, Color tint = White,
              std::optional<Color> color = {}, bool isForAll = false);

private:
    struct Glyph {
        const Font* font = nullptr; // null for sprites and line breaks
        uint32_t id = 0;
        uint32_t begin = 0; // byte offset of the glyph's first character in the text
        float advance = 0;
        float size = 0;
        Vector2 position; // relative to the centre of the text, once it is laid out
        std::optional<Color> color;
        const Sprite* sprite = nullptr; // rendered for `_pixelsPerUnit`
        const Sprite* outline = nullptr;
    };
    struct Link {
        uint32_t begin = 0; // `begin` and `end` are byte offsets in the text
        uint32_t end = 0;
        std::string id;
    };
    struct LineRange {
        uint32_t begin = 0; // `begin` and `end` are byte offsets in the text
        uint32_t end = 0;
        Vector2 start = {}; // left edge, at half the line's height
        float height = 0;
    };

    void Shape(const Markup& markup);
    void ShapeRun(std::string_view text, size_t begin, size_t end, const Font& font, float size,
                  std::optional<Color> color);
    bool HasTooManyMarks() const;
    void AddSprite(std::string_view name, size_t begin, float size);
    void BreakLines();
    void BreakWord(LineRange& line);
    float WidthOf(LineRange line) const;
    void PlaceLines();
    void AddBelow(LineRange& line, float width, std::span<Glyph> glyphs); // places a line below the previous ones
    void DrawGlyphs(float pixelsPerUnit);

    Fonts& _fonts;
    std::string _source;
    TextStyle _style;
    std::string _text;
    std::vector<Glyph> _glyphs;
    std::vector<LineRange> _lines;
    std::vector<Link> _links;
    Vector2 _size;
    float _pixelsPerUnit = 0;
    int _forgottenCount = 0;    // value of Fonts::ForgottenCount() when the characters were rendered
    uint32_t _texturePages = 0; // the characters' texture pages, as a bit mask
};

} // namespace warren
