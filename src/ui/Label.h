#pragma once

#include "engine/text/Text.h"
#include "ui/Graphic.h"

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace warren {

inline constexpr EnumName TextAlignNames[] = {{"Left", 0}, {"Center", 1}, {"Right", 2}};
template<> inline constexpr std::span<const EnumName> NamesOf<TextAlign> = TextAlignNames;

// Shows a term in the player's language, or a plain text. Text that is too large for its element is wrapped, then
// shrunk a little, and finally shortened. Numbers and texts with tags are only shrunk.
//
//     "Label": {"term": "SETTINGS", "size": 24, "color": "darkText", "align": "Left"}
//     "WELCOME" is "Welcome back, {NAME}!"     label.SetTerm("WELCOME"); label.SetParam("NAME", player.name);
class Label final : public Graphic {
public:
    // Returns a text, such as a translated name. Called again when the language changes.
    using Words = std::function<std::string()>;

    bool isOneColored = false; // ignores the colours in its tags

    static const Record<Label>& Settings();

    // Shows the text as it is, without reading tags. Safe for texts of players.
    void SetText(std::string_view text);
    void SetText(Words words);
    // A text with tags (engine/text/Markup.h). Texts of players must be escaped with Markup::Escape.
    void SetRichText(std::string_view text);
    void SetTerm(std::string_view term);
    // Replaces {name} in the text. The value is shown as it is, without reading tags.
    void SetParam(std::string_view name, std::string_view value);
    void SetParam(std::string_view name, Words words);
    // Replaces {name} by a value with tags, such as a price with the icon of a coin.
    void SetRichParam(std::string_view name, std::string_view markup);

    // The term; if there is none, the plain text.
    const std::string& Source() const { return IsTerm() ? _term : _text; }
    bool IsTerm() const { return !_term.empty(); }
    // The text on the screen: translated, with all values filled in.
    std::string Shown() const;

    // The position of the character that begins at `byte`, relative to the upper left corner of the text. As y grows
    // upwards, it is negative. Used by text fields, like the next two functions.
    Vector2 CaretAt(size_t byte);
    // The byte before which a click at `point` puts the caret.
    size_t ByteAt(Vector2 point);
    // Rectangles that cover the text from the byte `begin` to the byte `end`.
    std::vector<Rect> PartsBetween(size_t begin, size_t end);

    // The id of the link at `position` (in canvas units); empty if there is none.
    std::string LinkAt(Vector2 position) const;

    float WishWidth() override;
    float WishHeight(float width) override;
    void Draw(const Painter& painter) override;

    // The size of the text when it was last drawn, relative to its normal size: 1 if it fitted, less if it was shrunk
    // or shortened.
    float ShrunkTo() const { return _shrunkTo; }

private:
    struct Param {
        std::string name;
        std::string value;
        bool isMarkup = false;
        Words words; // used instead of `value` if set

        std::string Shown() const { return words ? words() : value; }
    };

    Canvas& GetCanvas() const { return *GetComponent<Element>()->GetCanvas(); }
    TextStyle StyleFor(float width, float size) const;
    Text& LaidOut(float width, float size);
    Transform2D PlaceOfText(const Transform2D& middle, Vector2 size) const;
    void Fit(Vector2 room);
    void Change();
    void Set(Param value);
    void SetWords(std::string_view text, bool isRich);

    std::string _text;
    Words _words; // used instead of `_text` if set
    std::string _term;
    std::string _outlineName;
    float _size = 16;
    TextAlign _align = TextAlign::Center;
    bool _isBold = false;
    bool _isRich = false;
    bool _isWrapped = true;
    bool _isWritten = false;

    bool _isTextRich = false; // whether `_text` has tags
    std::vector<Param> _params;
    std::optional<Text> _laidOut;
    std::string _shown;
    std::string _shownLanguage;
    Vector2 _fittedTo{-1, -1};
    float _shrunkTo = 1;
};

} // namespace warren
