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

// A small speech bubble that hovers over something and bobs.
class MessageDisplay {
public:
    float textPadding = 0.15f;
    float fadeInDuration = 0.2f;
    float fadeOutDuration = 0.2f;
    float baseYPosition = 0; // added to both ends of the bobbing
    float scale = 1;
    float leastTextSize = 0;  // in units; smaller text is enlarged to it
    bool isRich = false;      // whether tags are read; never for what players write
    std::optional<Rect> room; // the bubble is moved into it, as far as its tail allows

    MessageDisplay(Fonts& fonts, const Terms& terms);

    // A localized message is a term, and follows the language. Without a colour it has that of plain text.
    void DisplayMessage(std::string_view message, std::optional<Color> color = {}, bool localized = true);

    // To and fro between two places, for ever.
    void Bounce(Vector2 min, Vector2 max);

    // From now on; a later call replaces an earlier one.
    void FadeOutAfterDelay(float seconds) { _secondsToFadeOut = seconds; }

    // Makes it more or less transparent, from what it is now, for as long as it is shown.
    void EaseAlphaTo(float alpha, float seconds, EaseFunction easeFunction);

    // Until it has faded out.
    bool IsShown() const { return _isFadingIn || _alpha > 0; }
    float Alpha() const { return _alpha * _opacity.current; }
    std::string_view Message() const { return _message; }
    Vector2 Position() const;

    // The bobbing goes by fixed steps, the fading by real time: it goes on while the game is paused.
    void FixedStep() { ++_step; }
    void Update(float unscaledSeconds);

    // `origin` is what it belongs to. It moves up from the others, and is added to them.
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
