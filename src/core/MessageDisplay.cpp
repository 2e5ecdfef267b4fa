/*
 * Animates a bubble and draws it as a box, a tail and text. Fixed steps drive its position, while
 * unscaled time drives two factors of its opacity: the fade in or out, and the eased value of
 * EaseAlphaTo. Draw lays out the text first, since the size of the box depends on it, and then
 * finds a place for the box. Bubbles share a list of areas, to which each visible one adds its
 * own, so those drawn later give way to those drawn earlier.
 */
#include "core/MessageDisplay.h"

#include "core/EaseFunction.h"
#include "engine/graphics/NineSlice.h"
#include "engine/text/Fonts.h"
#include "engine/text/Terms.h"

#include <algorithm>
#include <cmath>

namespace warren {

namespace {

constexpr Color PlainText{0.35f, 0.22f, 0.36f, 1};
constexpr float TextSize = 0.28f;
constexpr float LongestLine = 3.5f;
constexpr int StepsOneWay = 25;

// Dimensions of the bubble and its tail, in tiles.
constexpr float BubbleCorner = 0.28f; // half the sprite's width, so that the sprite has only corners and no middle
constexpr float TailOverlap = 0.02f;
constexpr float HalfTail = 0.1f;

// How far the interval from `from` to `to` must move to lie between `roomFrom` and `roomTo`, but at most `most`.
float ShiftInto(float from, float to, float roomFrom, float roomTo, float most) {
    // An interval from -1 to 2 in a room from 0 to 10 moves by 1, and one from 9 to 12 by -2.
    // `most` must not be negative, or the bounds of the clamp would be reversed.
    return std::clamp(from < roomFrom ? roomFrom - from : std::min(roomTo - to, 0.f), -most, most);
}

// How far the bubble must move up to avoid another one. The distance grows gradually with their overlap, so that no
// bubble jumps.
float ShiftAbove(const Rect& other, const Rect& bubble) {
    constexpr float Steepness = 3;
    const float across = std::min(bubble.XMax(), other.XMax()) - std::max(bubble.x, other.x);
    const bool isApart = across <= 0 || bubble.YMax() <= other.y;
    // If the bubbles overlap by 0.1 across, the shift is at most 0.3, even if clearing the other
    // one would take 0.5. Bubbles that are apart must be excluded first, because a negative
    // `across` would make the clamp invalid.
    return isApart ? 0 : std::clamp(other.YMax() - bubble.y, 0.f, across * Steepness);
}

} // namespace

MessageDisplay::MessageDisplay(Fonts& fonts, const Terms& terms) : _fonts(fonts), _terms(terms), _text(fonts) {}

void MessageDisplay::DisplayMessage(std::string_view message, std::optional<Color> color, bool localized) {
    _message = message;
    _isLocalized = localized;
    _color = color.value_or(PlainText);
    // Leaves _alpha as it is, so a bubble that is already visible changes its text without fading
    // in again. A pending fade-out is cancelled below, or it would hide the new message.
    _isFadingIn = true;
    _opacity = FloatEaser(1, 1, 0, EaseFunction::Linear);
    _secondsToFadeOut.reset();
}

void MessageDisplay::EaseAlphaTo(float alpha, float seconds, EaseFunction easeFunction) {
    _opacity = FloatEaser(_opacity.current, alpha, seconds, easeFunction);
}

void MessageDisplay::Bounce(Vector2 min, Vector2 max) {
    _bounceMin = min;
    _bounceMax = max;
    _step = 0;
}

float MessageDisplay::ReadableScale() const {
    // A leastTextSize of 0.56 is twice TextSize, so the scale becomes at least 2.
    return std::max(scale, leastTextSize / TextSize);
}

Vector2 MessageDisplay::Position() const {
    // One cycle has 50 steps: step 25 reaches the far end, and step 30 counts as 20 on the way
    // back, a progress of 0.8 before easing.
    const int step = _step % (2 * StepsOneWay);
    const int way = step <= StepsOneWay ? step : 2 * StepsOneWay - step;
    const float progress = Easing::ApplyEaseToProgress(static_cast<float>(way) / static_cast<float>(StepsOneWay),
                                                       EaseFunction::QuadraticInOut);
    return _bounceMin + (_bounceMax - _bounceMin) * progress + Vector2{0, baseYPosition};
}

void MessageDisplay::Update(float unscaledSeconds) {
    if (_secondsToFadeOut) {
        *_secondsToFadeOut -= unscaledSeconds;
        if (*_secondsToFadeOut <= 0) {
            _isFadingIn = false;
            _secondsToFadeOut.reset();
        }
    }
    // The durations are for the full range, so a bubble that is half visible fades out in half the
    // time.
    const float change = _isFadingIn ? unscaledSeconds / fadeInDuration : -unscaledSeconds / fadeOutDuration;
    _alpha = std::clamp(_alpha + change, 0.0f, 1.0f);
    _opacity.Update(unscaledSeconds);
}

// The bubble's area. Additional lines make it grow upwards.
Rect MessageDisplay::PlaceBox(Vector2 origin, Vector2 size, float heightOfLine, const std::vector<Rect>& others) const {
    constexpr float MostToSink = 1.3f;
    const Vector2 middle = origin + Position();
    // Half a line lies below the middle, however many lines there are.
    Rect box = {middle.x - size.x / 2, middle.y - heightOfLine / 2, size.x, size.y};
    for (const Rect& other : others)
        box.y += ShiftAbove(other, box);
    if (!room)
        return box;
    // Keeps the tail under the straight part of the lower edge, between the corners. A box 2.3
    // wide at scale 1 may move 1.15 - 0.38 = 0.77 to either side.
    const float reachOfTail = std::max(0.f, size.x / 2 - (BubbleCorner + HalfTail) * ReadableScale());
    box.x += ShiftInto(box.x, box.XMax(), room->x, room->XMax(), reachOfTail);
    box.y += ShiftInto(box.y, box.YMax(), room->y, room->YMax(), MostToSink * ReadableScale());
    return box;
}

void MessageDisplay::Draw(DrawList& list, Vector2 origin, DrawOrder order, float pixelsPerUnit,
                          std::vector<Rect>& others) {
    // Returns before the area is added, so invisible bubbles don't push others away.
    if (Alpha() <= 0)
        return;
    _text.Set(_isLocalized ? _terms.Get(_message) : _message, {.size = TextSize,
                                                               .width = LongestLine,
                                                               .isBold = true,
                                                               .isRich = isRich,
                                                               .color = _color,
                                                               .language = _terms.language});
    // This size is unscaled, because `place` enlarges everything that is drawn. PlaceBox works in
    // tiles and gets the enlarged size.
    const Vector2 size = {std::max(_text.Size().x, TextSize) + 2 * textPadding, _text.Size().y + textPadding};
    const auto lines = static_cast<float>(std::max(_text.LineCount(), 1));
    const float enlarged = ReadableScale();
    const Rect box = PlaceBox(origin, size * enlarged, (_text.Size().y / lines + textPadding) * enlarged, others);
    others.push_back(box);

    const Color tint{1, 1, 1, Alpha()};
    const Transform2D place = Transform2D::Of({box.x + box.width / 2, box.y + box.height / 2}, 0, {enlarged, enlarged});
    const SpriteAtlas* pictures = _fonts.Sprites().GetSpriteAtlas("messages");
    if (const Sprite* bubble = SpriteCache::GetSpriteFromAtlas(pictures, "bubble"))
        AddNineSlice(list, *bubble, BubbleCorner, {-size.x / 2, -size.y / 2, size.x, size.y}, place, order, tint);
    // Converts the speaker's x to the bubble's own coordinates, so the tail stays at the speaker
    // when the box is moved sideways. A shift of 0.5 to the right at scale 2 gives -0.25.
    const Vector2 root = {(origin.x - place.position.x) / enlarged, TailOverlap - size.y / 2};
    if (const Sprite* tail = SpriteCache::GetSpriteFromAtlas(pictures, "tail"))
        list.Add(*tail, place * Transform2D::Of(root), order, tint);
    _text.Draw(list, place, order, pixelsPerUnit * enlarged, tint);
}

} // namespace warren
