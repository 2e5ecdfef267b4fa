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
    float size = 1;  // of an em, in the units of whoever draws it
    float width = 0; // lines are broken to fit into it; 0 breaks only where the text does
    TextAlign align = TextAlign::Center;
    bool isBold = false;
    bool isRich = false;    // whether tags are read (Markup.h); never for what players write
    bool isWritten = false; // somebody writes here: an empty last line counts, and words too long for a line are broken
    Color color = White;
    std::optional<Color> outline = {}; // around each letter
    std::string language = "en";       // which decides where lines break, and the shape of some letters

    friend bool operator==(const TextStyle&, const TextStyle&) = default;
};

// A text that is laid out once and drawn each frame. Its letters are drawn for the pixels that they will cover, so it
// is crisp at any size.
class Text {
public:
    explicit Text(Fonts& fonts) : _fonts(fonts) {}

    // Nothing happens when both are as they were.
    void Set(std::string_view text, const TextStyle& style);

    Vector2 Size() const { return _size; }
    int LineCount() const { return static_cast<int>(_lines.size()); }
    std::string_view Line(int index) const; // without its tags

    // The id of the link at that place from the middle of the text; empty where there is none.
    std::string_view LinkAt(Vector2 place) const;

    // Where somebody writes: the left edge of the character that begins at that byte, at half the height of its line;
    // which byte the caret goes to for a point; and what lies between two bytes, line by line. All of it is from the
    // middle of the text.
    Vector2 CaretAt(size_t byte) const;
    size_t ByteAt(Vector2 point) const;
    std::vector<Rect> PartsBetween(size_t begin, size_t end) const;

    // The middle of the text stands at the place's origin. Allocates only when letters have to be drawn anew. `color`
    // takes the place of the style's, and if it `isForAll`, also of those that parts of the text have; pictures keep
    // theirs.
    void Draw(DrawList& list, const Transform2D& place, DrawOrder order, float pixelsPerUnit, Color tint = White,
              std::optional<Color> color = {}, bool isForAll = false);

private:
    struct Glyph {
        const Font* font = nullptr; // null for a picture
        uint32_t id = 0;
        uint32_t begin = 0; // of its letters in the text, in bytes
        float advance = 0;
        float size = 0;
        Vector2 position; // from the middle of the text, once it is laid out
        std::optional<Color> color;
        const Sprite* sprite = nullptr; // drawn for `_pixelsPerUnit`
        const Sprite* outline = nullptr;
    };
    struct Link {
        uint32_t begin = 0; // in bytes of the text
        uint32_t end = 0;
        std::string id;
    };
    struct LineRange {
        uint32_t begin = 0; // in bytes of the text
        uint32_t end = 0;
        Vector2 start = {}; // its left edge, at half its height
        float height = 0;
    };

    void Shape(const Markup& markup);
    void ShapeRun(std::string_view text, size_t begin, size_t end, const Font& font, float size,
                  std::optional<Color> color);
    bool HasTower() const;
    void AddSprite(std::string_view name, size_t begin, float size);
    void BreakLines();
    void BreakWord(LineRange& line);
    float WidthOf(LineRange line) const;
    void PlaceLines();
    void AddBelow(LineRange& line, float width, std::span<Glyph> glyphs); // the lines that have their place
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
    int _forgottenCount = 0;   // that of the fonts when the letters were drawn
    uint32_t _letterPages = 0; // as bits
};

} // namespace warren
