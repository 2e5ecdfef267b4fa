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

// A text: a term in the player's language, or words that no term stands for. What is too large for its element is
// broken into lines, then shrunk a little, and in the end shortened; numbers and what has tags are only shrunk.
//
//     "Label": {"term": "SETTINGS", "size": 24, "color": "darkText", "align": "Left"}
//     "WELCOME" is "Welcome back, {NAME}!"     label.SetTerm("WELCOME"); label.SetParam("NAME", player.name);
class Label final : public Graphic {
public:
    // Asked for anew in each language: a name that is translated, say.
    using Words = std::function<std::string()>;

    bool isOneColored = false; // its tags give no colours: a name in it stands out together with the rest

    static const Record<Label>& Settings();

    // Shown as it is: it may come from a player.
    void SetText(std::string_view text);
    void SetText(Words words);
    // With tags (engine/text/Markup.h). What players wrote goes into it through Markup::Escape.
    void SetRichText(std::string_view text);
    void SetTerm(std::string_view term);
    // Whatever the value holds, it is shown and never read as markup.
    void SetParam(std::string_view name, std::string_view value);
    void SetParam(std::string_view name, Words words);
    // With tags, like a rich text: a price with its coin.
    void SetRichParam(std::string_view name, std::string_view markup);

    // The term, or the plain words.
    const std::string& Source() const { return IsTerm() ? _term : _text; }
    bool IsTerm() const { return !_term.empty(); }
    // As it is shown.
    std::string Shown() const;

    // For whoever writes here, from the upper left corner of the text, so y is never above 0: where the character that
    // begins at that byte stands, where a point puts the caret, and what lies between two bytes.
    Vector2 CaretAt(size_t byte);
    size_t ByteAt(Vector2 point);
    std::vector<Rect> PartsBetween(size_t begin, size_t end);

    // The id of the link there, in canvas units; empty where there is none.
    std::string LinkAt(Vector2 position) const;

    float WishWidth() override;
    float WishHeight(float width) override;
    void Draw(const Painter& painter) override;

    // How much smaller or shorter than wished the text was last drawn; below 1 it had no room.
    float ShrunkTo() const { return _shrunkTo; }

private:
    struct Param {
        std::string name;
        std::string value;
        bool isMarkup = false;
        Words words; // instead of the value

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
    Words _words; // instead of the text
    std::string _term;
    std::string _outlineName;
    float _size = 16;
    TextAlign _align = TextAlign::Center;
    bool _isBold = false;
    bool _isRich = false;
    bool _isWrapped = true;
    bool _isWritten = false;

    bool _isTextRich = false; // of words that are no term
    std::vector<Param> _params;
    std::optional<Text> _laidOut;
    std::string _shown;
    std::string _shownLanguage;
    Vector2 _fittedTo{-1, -1};
    float _shrunkTo = 1;
};

} // namespace warren
