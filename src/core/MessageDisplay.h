#pragma once

#include "core/Easer.h"
#include "engine/Rect.h"
#include "engine/text/Text.h"

#include <limits>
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
    float longestLine = 3.5f;
    float leastTextSize = 0;  // in units: where little is drawn to a unit, it is larger than its scale says
    Vector2 side{0, 1};       // of what it belongs to, on which it hangs and grows: each from -1 to 1
    bool isRich = false;      // whether tags are read; never for what players write
    bool pointsThere = false; // stays at the edge of the picture while what it belongs to lies beyond it

    // What covers the two upper ones of a picture: how far it reaches from there.
    struct Corners {
        Vector2 left;
        Vector2 right;

        Corners operator*(float factor) const { return {left * factor, right * factor}; }
    };

    // Where it is seen whole. It leans inwards there and sinks over what it belongs to. Where that isn't enough, it
    // leaves.
    struct Room {
        float left = -std::numeric_limits<float>::infinity();
        float right = std::numeric_limits<float>::infinity();
        float top = std::numeric_limits<float>::infinity();
        Corners corners;
    };
    Room room;

    // The middle of who says it, from its origin: its tail leads to him, however far he is. That of a sign is short.
    std::optional<Vector2> speaker;

    // Where its origin was when it appeared, if only the tail, a short one, follows who says it.
    std::optional<Vector2> staysAt;

    // The strip on whose lower edge it stands as a caption. Where that is narrower, it begins at its left.
    Rect captionPlace;

    // How much later it is drawn the further south it lies, so that no tail of another crosses its words.
    float ordersPerUnit = 0;

    Rect drawnAt; // in the last picture; empty when it isn't seen there

    MessageDisplay(Fonts& fonts, const Terms& terms);

    // A localized message is a term, and follows the language. Without a colour it has that of plain text.
    void DisplayMessage(std::string_view message, std::optional<Color> color = {}, bool localized = true);

    // To and fro between two places, for ever.
    void Bounce(Vector2 min, Vector2 max);

    // From now on; a later call replaces an earlier one.
    void FadeOutAfterDelay(float seconds) { _secondsToFadeOut = seconds; }

    // Makes it more or less transparent, from what it is now, for as long as it is shown.
    void EaseAlphaTo(float alpha, float seconds, EaseFunction easeFunction);

    // It leaves what it belongs to, and hides nothing of it any more. The next message is shown there again.
    void BecomeCaption(TextAlign align);
    bool IsCaption() const { return _caption.current > 0; }

    // Until it has faded out.
    bool IsShown() const { return _isFadingIn || _alpha > 0; }
    float Alpha() const { return _alpha * _opacity.current; }
    std::string_view Message() const { return _message; }
    Vector2 Position() const;

    // Breaks its words into lines, once these or the longest line have changed.
    void Write();

    // Where what is written lies as long as it needn't go out of anybody's way.
    Rect BoxAt(Vector2 origin) const;

    // In another place than before.
    void FadeInAgain() { _alpha = 0; }

    // The bobbing goes by fixed steps, the fading by real time: it goes on while the game is paused.
    void FixedStep() { ++_step; }
    void Update(float unscaledSeconds);

    // `origin` is where the bubble's tail points when it isn't moved. It goes out of the way of others and becomes one
    // of them.
    void Draw(DrawList& list, Vector2 origin, DrawOrder order, float pixelsPerUnit, std::vector<Rect>& others);

private:
    float ReadableScale() const;
    Vector2 Size() const;
    float ReachOfTail() const; // from its middle
    void DrawTail(DrawList& list, const Transform2D& bubble, Vector2 target, DrawOrder order, Color tint) const;
    Vector2 CornerOfCaption(Vector2 size) const;
    Rect LayOut(Vector2 origin, float above) const;

    Fonts& _fonts;
    const Terms& _terms;
    Text _text;
    std::string _message;
    bool _isLocalized = false;
    Color _color;

    bool _isFadingIn = false;
    float _alpha = 0;
    bool _hasRoom = true;
    float _presence = 0; // 1 while it has, and little by little 0 otherwise
    FloatEaser _opacity{1, 1, 0, EaseFunction::Linear};
    std::optional<float> _secondsToFadeOut;
    FloatEaser _caption; // from 0, a bubble, to 1
    TextAlign _captionAlign = TextAlign::Center;

    Vector2 _bounceMin;
    Vector2 _bounceMax;
    int _step = 0;
};

} // namespace warren
