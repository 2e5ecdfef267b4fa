#pragma once

#include "core/Easer.h"
#include "engine/Rect.h"
#include "engine/text/Text.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace warren {

class Fonts;
class Terms;

// A small speech bubble that floats above an object and moves up and down.
class MessageDisplay {
public:
    float textPadding = 0.15f;
    float fadeInDuration = 0.2f;
    float fadeOutDuration = 0.2f;
    float baseYPosition = 0; // added to both positions of Bounce()
    float scale = 1;
    float leastTextSize = 0;  // in tiles; smaller text is enlarged to this size
    bool isRich = false;      // whether to parse tags; must be false for texts by players
    std::optional<Rect> room; // the bubble is moved into this area, as far as its tail allows

    MessageDisplay(Fonts& fonts, const Terms& terms);

    // If `localized` is set, the message is a term, which is translated to the current language. Without a colour, uses
    // that of plain text.
    void DisplayMessage(std::string_view message, std::optional<Color> color = {}, bool localized = true);

    // Moves back and forth between two positions without end.
    void Bounce(Vector2 min, Vector2 max);

    // The delay begins with this call. Another call starts a new delay.
    void FadeOutAfterDelay(float seconds) { _secondsToFadeOut = seconds; }

    // Fades from the current alpha to `alpha`. The next message starts with full opacity again.
    void EaseAlphaTo(float alpha, float seconds, EaseFunction easeFunction);

    // True until the bubble has faded out.
    bool IsShown() const { return _isFadingIn || _alpha > 0; }
    float Alpha() const { return _alpha * _opacity.current; }
    std::string_view Message() const { return _message; }
    Vector2 Position() const;

    // FixedStep() moves the bubble up and down. Update() fades it in and out, even while the game is paused.
    void FixedStep() { ++_step; }
    void Update(float unscaledSeconds);

    // `origin` is the position of the object that speaks. `others` holds the areas of other bubbles: this bubble moves
    // up to avoid them, and adds its own area.
    void Draw(DrawList& list, Vector2 origin, DrawOrder order, float pixelsPerUnit, std::vector<Rect>& others);

private:
    float ReadableScale() const;
    Rect PlaceBox(Vector2 origin, Vector2 size, float heightOfLine, const std::vector<Rect>& others) const;

    Fonts& _fonts;
    const Terms& _terms;
    Text _text;
    std::string _message;
    bool _isLocalized = false;
    Color _color;

    bool _isFadingIn = false;
    float _alpha = 0;
    FloatEaser _opacity{1, 1, 0, EaseFunction::Linear};
    std::optional<float> _secondsToFadeOut;

    Vector2 _bounceMin;
    Vector2 _bounceMax;
    int _step = 0;
};

} // namespace warren
