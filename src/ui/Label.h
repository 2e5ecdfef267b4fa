#pragma once

#include "engine/text/Text.h"
#include "ui/Graphic.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace warren {

inline constexpr EnumName TextAlignNames[] = {{"Left", 0}, {"Center", 1}, {"Right", 2}};
template<> inline constexpr std::span<const EnumName> NamesOf<TextAlign> = TextAlignNames;

// A text: a term in the player's language, or plain words that no term stands for. What is too large for its element is
// broken into lines and then shrunk.
//
//     "Label": {"term": "SETTINGS", "size": 24, "color": "darkText", "align": "Left"}
//     "WELCOME" is "Welcome back, {NAME}!"     label.SetTerm("WELCOME"); label.SetParam("NAME", player.name);
class Label final : public Graphic {
public:
    static const Record<Label>& Settings();

    // Shown as it is: it may come from a player.
    void SetText(std::string_view text);
    void SetTerm(std::string_view term);
    // Whatever the value holds, it is shown and never read as markup.
    void SetParam(std::string_view name, std::string_view value);

    // The term, or the plain words.
    const std::string& Source() const { return _source; }
    bool IsTerm() const { return _isTerm; }
    // As it is shown.
    std::string Shown() const;

    void SetSize(float size);
    float WishWidth() override;
    float WishHeight(float width) override;
    void OnCreate() override;
    void Draw(const Painter& painter) override;

    // How much smaller than wished the text was last drawn; below 1 it had no room.
    float ShrunkTo() const { return _shrunkTo; }

private:
    struct Param {
        std::string name;
        std::string value;
    };

    Canvas& GetCanvas() const { return *GetComponent<Element>()->GetCanvas(); }
    Text& LaidOut(float width, float size);
    void Fit(Vector2 room);
    void Change();

    std::string _text;
    std::string _term;
    std::string _colorName;
    std::string _outlineName;
    float _size = 16;
    TextAlign _align = TextAlign::Center;
    bool _isBold = false;
    bool _isRich = false;
    bool _isWrapped = true;

    std::string _source;
    bool _isTerm = false;
    std::vector<Param> _params;
    std::optional<Color> _outline;
    std::optional<Text> _laidOut;
    std::string _shown;
    std::string _shownLanguage;
    Vector2 _fittedTo{-1, -1};
    float _shrunkTo = 1;
};

} // namespace warren
