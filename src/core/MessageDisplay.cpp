#include "core/MessageDisplay.h"

#include "core/EaseFunction.h"
#include "core/FloatExtensions.h"
#include "engine/graphics/NineSlice.h"
#include "engine/text/Fonts.h"
#include "engine/text/Terms.h"

#include <algorithm>
#include <cmath>

namespace warren {

namespace {

constexpr Color PlainText{0.35f, 0.22f, 0.36f, 1};
constexpr Color CaptionText{1, 0.96f, 0.88f, 1};
constexpr Color CaptionPlate{0.30f, 0.21f, 0.42f, 1};
constexpr float CaptionScale = 1.3f;
constexpr float TextSize = 0.28f;
constexpr int StepsOneWay = 25;

// Of the bubble's picture: how far its round corners reach, and how far the tail overlaps its edge.
constexpr float BubbleCorner = 0.28f; // half the picture: what is between would be squeezed, and lose its rim
constexpr float TailOverlap = 0.02f;
constexpr float HalfTail = 0.1f;

constexpr Vector2 UnderGates{0, -1}; // where a sign from afar names no other gate
constexpr float WayToSink = 0.25f;   // so far beyond the edge is what it belongs to by then

constexpr float LengthOfLongTail = 0.5f; // in its picture
constexpr float ShortestLongTail = 0.3f; // for less the usual one will do
constexpr float LongestTail = 1.1f; // from afar drops lead on to him, or it would lie across the level like a spear
constexpr float BetweenDrops = 0.3f;
constexpr float HalfSpeaker = 0.5f;
constexpr float RootOfLongTail = 0.03f; // so much of it lies on the bubble
constexpr float WidestTail = 1.6f;      // of its picture

// What belongs to a point so far beyond an edge hangs on that edge.
constexpr float FarAway = 1000;

// As far outwards as ever, but to the side of whoever has moved on.
Vector2 LeanTowards(Vector2 way, Vector2 outwards) {
    constexpr float Most = 1.2f;
    const float ahead = std::max(way.x * outwards.x + way.y * outwards.y, 0.01f);
    const Vector2 aside = {way.x * std::abs(outwards.y), way.y * std::abs(outwards.x)};
    return outwards + Vector2{std::clamp(aside.x / ahead, -Most, Most), std::clamp(aside.y / ahead, -Most, Most)};
}

// How far something so wide moves to lie within the room.
float Lean(float middle, float width, const MessageDisplay::Room& room) {
    const float least = room.left + width / 2 - middle;
    const float largest = room.right - width / 2 - middle;
    return least > 0 ? least : std::min(largest, 0.f);
}

// What gets in the way does so little by little, so that nothing jumps when the picture moves or a bubble bobs.
constexpr float Steepness = 3;

// How far it moves out from under what covers a corner: aside where that is the shorter way and there is a place for
// it, and down otherwise.
Vector2 WayOutOfCorner(Rect box, const MessageDisplay::Room& room) {
    constexpr float SteepnessAtCorner = 10;
    constexpr float Touching = 0.001f;
    const float top = box.YMax() - room.top;
    const float overLeft = top + room.corners.left.y;
    const float overRight = top + room.corners.right.y;
    const float leftEnd = room.left + (overLeft > Touching ? room.corners.left.x : 0);
    const float rightEnd = room.right - (overRight > Touching ? room.corners.right.x : 0);
    const float inLeft = leftEnd - box.x;
    const float inRight = box.XMax() - rightEnd;
    const float across = std::max(inLeft, inRight);
    const float over = inLeft > inRight ? overLeft : overRight;
    if (across <= 0 || over <= Touching)
        return {};
    const float most = rightEnd - leftEnd < box.width ? 0 : std::max(box.width - across, 0.f);
    const float aside = std::min({across, most, over * Steepness});
    return {inLeft > inRight ? aside : -aside, -std::min(over, (across - aside) * SteepnessAtCorner)};
}

// How far it moves to lie within the room, away from the edges and the corners. Below one it may lie under the other.
Vector2 WayIntoRoom(Rect box, const MessageDisplay::Room& room) {
    Vector2 way = {Lean(box.x + box.width / 2, box.width, room), std::min(room.top - box.YMax(), 0.f)};
    for (int corner = 0; corner < 2; ++corner)
        way = way + WayOutOfCorner({box.x + way.x, box.y + way.y, box.width, box.height}, room);
    return way;
}

bool IsInPicture(Vector2 origin, const MessageDisplay::Room& room) {
    return origin.x >= room.left && origin.x <= room.right && origin.y <= room.top;
}

// How far it moves so as not to lie over the others: to the side, at least and at most so far, and for the rest up, or
// down from where it touches one from below. What only points somewhere takes the shorter way.
Vector2 Dodge(Rect box, const std::vector<Rect>& others, float least, float most, bool isFar) {
    constexpr float MostToSink = 0.4f; // of its height
    Vector2 way;
    const auto avoid = [&](const Rect& other, bool mayLean) {
        const float left = box.x + way.x;
        const float bottom = box.y + way.y;
        const float across = std::min(left + box.width, other.XMax()) - std::max(left, other.x);
        const float sink = bottom + box.height - other.y;
        const float rise = other.YMax() - bottom;
        const float over = std::min(sink, rise);
        if (across <= 0 || over <= 0)
            return;
        const float side = left + box.width / 2 < other.x + other.width / 2 ? -1.f : 1.f;
        const float wanted = mayLean ? side * std::min(across, over * Steepness) : 0;
        const float aside = std::clamp(way.x + wanted, least, most);
        const float rest = across - std::abs(aside - way.x);
        const float mostOver = std::max(0.f, rest) * Steepness;
        const bool sinks = sink < box.height * MostToSink || (isFar && sink < rise);
        way = {aside, way.y + (sinks ? -std::min(sink, mostOver) : std::min(rise, mostOver))};
    };
    for (const bool mayLean : {true, false}) {
        for (const Rect& other : others)
            avoid(other, mayLean);
    }
    return way;
}

} // namespace

MessageDisplay::MessageDisplay(Fonts& fonts, const Terms& terms) : _fonts(fonts), _terms(terms), _text(fonts) {}

void MessageDisplay::DisplayMessage(std::string_view message, std::optional<Color> color, bool localized) {
    _message = message;
    _isLocalized = localized;
    _color = color.value_or(PlainText);
    _isFadingIn = true;
    _opacity = FloatEaser(1, 1, 0, EaseFunction::Linear);
    _secondsToFadeOut.reset();
    _caption = {};
}

// What is hardly seen yet appears there, instead of crossing the picture like a ghost.
void MessageDisplay::BecomeCaption(TextAlign align) {
    constexpr float Seconds = 0.3f;
    _captionAlign = align;
    _caption = FloatEaser(1 - _alpha, 1, Seconds, EaseFunction::QuadraticInOut);
}

void MessageDisplay::EaseAlphaTo(float alpha, float seconds, EaseFunction easeFunction) {
    _opacity = FloatEaser(_opacity.current, alpha, seconds, easeFunction);
}

void MessageDisplay::Bounce(Vector2 min, Vector2 max) {
    _bounceMin = min;
    _bounceMax = max;
    _step = 0;
}

Vector2 MessageDisplay::Position() const {
    const int step = _step % (2 * StepsOneWay);
    const int way = step <= StepsOneWay ? step : 2 * StepsOneWay - step;
    const float progress =
        Easing::Apply(static_cast<float>(way) / static_cast<float>(StepsOneWay), EaseFunction::QuadraticInOut);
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
    const float change = _isFadingIn ? unscaledSeconds / fadeInDuration : -unscaledSeconds / fadeOutDuration;
    _alpha = std::clamp(_alpha + change, 0.0f, 1.0f);
    _presence = std::clamp(_presence + (_hasRoom ? unscaledSeconds : -unscaledSeconds) / fadeOutDuration, 0.0f, 1.0f);
    _opacity.Update(unscaledSeconds);
    _caption.Update(unscaledSeconds);
}

float MessageDisplay::ReadableScale() const {
    return std::max(scale, leastTextSize / TextSize) * std::lerp(1.f, CaptionScale, _caption.current);
}

Vector2 MessageDisplay::CornerOfCaption(Vector2 size) const {
    const float free = _captionAlign == TextAlign::Left ? 0 : std::max(captionPlace.width - size.x, 0.f);
    return {captionPlace.x + free / 2, captionPlace.y};
}

Vector2 MessageDisplay::Size() const {
    return {std::max(_text.Size().x, TextSize) + 2 * textPadding, _text.Size().y + textPadding};
}

float MessageDisplay::ReachOfTail() const {
    return std::max(0.f, Size().x / 2 - BubbleCorner - HalfTail) * ReadableScale();
}

void MessageDisplay::Write() {
    _text.Set(_isLocalized ? _terms.Get(_message) : _message, {.size = TextSize,
                                                               .width = longestLine,
                                                               .isBold = true,
                                                               .isRich = isRich,
                                                               .color = _color,
                                                               .language = _terms.language});
}

// What is more than a round bubble of a line of the usual size grows away from what it belongs to.
Rect MessageDisplay::LayOut(Vector2 origin, float above) const {
    const Vector2 whole = Size() * ReadableScale();
    const auto lines = static_cast<float>(std::max(_text.LineCount(), 1));
    const float line = (_text.Size().y / lines + textPadding) * scale;
    const Vector2 growth = {side.x * (whole.x - line) / 2, side.y * (whole.y - line) / 2};
    const Vector2 middle = origin + (Position() + growth) * above + UnderGates * (1 - above);
    return {middle.x - whole.x / 2, middle.y - whole.y / 2, whole.x, whole.y};
}

Rect MessageDisplay::BoxAt(Vector2 origin) const {
    const Rect box = LayOut(origin, 1);
    const Vector2 inwards = WayIntoRoom(box, room);
    return {box.x + inwards.x, box.y + inwards.y, box.width, box.height};
}

// Its root lies along the edge of the bubble, however oblique it is.
void MessageDisplay::DrawTail(DrawList& list, const Transform2D& bubble, Vector2 target, DrawOrder order,
                              Color tint) const {
    const Vector2 half = Size() * 0.5f;
    const float reach = ReachOfTail() / ReadableScale();
    const bool isBeside = std::abs(target.x) - half.x > std::abs(target.y) - half.y;
    const Vector2 outwards =
        isBeside ? Vector2{std::copysign(1.f, target.x), 0} : Vector2{0, std::copysign(1.f, target.y)};
    Vector2 root = isBeside ? Vector2{outwards.x * (half.x - TailOverlap), 0}
                            : Vector2{std::clamp(target.x, -reach, reach), outwards.y * (half.y - TailOverlap)};
    const Vector2 way = target - root;
    const float distance = std::hypot(way.x, way.y);
    const float toSpeaker = distance - HalfSpeaker / ReadableScale();
    const float length = std::min(toSpeaker, LongestTail);
    const bool isLong = speaker && !staysAt && length > ShortestLongTail; // it would sweep over the level after him
    const SpriteAtlas* pictures = _fonts.Sprites().GetSpriteAtlas("messages");
    const Sprite* tail = SpriteCache::GetSpriteFromAtlas(pictures, isLong ? "tail_long" : "tail");
    const Vector2 stroke = isLong    ? way * (length / distance / (LengthOfLongTail + RootOfLongTail))
                           : staysAt ? LeanTowards(way, outwards)
                                     : outwards;
    const Sprite* drop = SpriteCache::GetSpriteFromAtlas(pictures, "drop");
    for (float at = (staysAt ? 0 : length) + BetweenDrops; speaker && drop && at < toSpeaker; at += BetweenDrops)
        list.Add(*drop, bubble * Transform2D::Of(root + way * (at / distance)), order, tint);
    const float width = isLong ? std::clamp(length, 1.f, WidestTail) : 1; // or it would be a needle
    if (isLong)
        root = root + stroke * RootOfLongTail - outwards * RootOfLongTail; // however long, it leaves the words free
    if (tail)
        list.Add(*tail,
                 bubble * Transform2D{Vector2{std::abs(outwards.y), std::abs(outwards.x)} * width, stroke * -1, root},
                 order, tint);
}

void MessageDisplay::Draw(DrawList& list, Vector2 origin, DrawOrder order, float pixelsPerUnit,
                          std::vector<Rect>& others) {
    constexpr float LowestUnderOrigin = 0.1f;
    const Vector2 mouth = origin + speaker.value_or(Vector2());
    origin = staysAt.value_or(origin);
    const float bearer = origin.x;
    if (pointsThere)
        origin.x = std::clamp(bearer, room.left, room.right);
    const float beyond = bearer - origin.x;
    const float above = std::max(1 - std::abs(beyond) / WayToSink, 0.f);
    const bool isCaption = _caption.current > 0;
    _hasRoom = isCaption || IsInPicture(origin, room);
    drawnAt = {};
    if (Alpha() <= 0 || (_presence <= 0 && !_hasRoom))
        return;
    Write();
    Rect box = LayOut(origin, above);
    const Vector2 size = Size();
    const float readable = ReadableScale();
    const SpriteAtlas* pictures = _fonts.Sprites().GetSpriteAtlas("messages");
    const Sprite* bubble = SpriteCache::GetSpriteFromAtlas(pictures, "bubble");

    const float mostOfTail = ReachOfTail();
    const Vector2 inwards = WayIntoRoom(box, room);
    _hasRoom =
        _hasRoom && (isCaption || inwards.y == 0 || box.y + box.height / 2 + inwards.y > origin.y - LowestUnderOrigin);
    if (_presence <= 0)
        return;
    const Color tint{1, 1, 1, Alpha() * _presence};
    float lean = box.x + box.width / 2 + inwards.x - origin.x;
    box = {box.x + inwards.x, box.y + inwards.y, box.width, box.height};
    const float farthest = std::max(mostOfTail, std::abs(lean)); // so that the tail still belongs to it
    const Vector2 way = Dodge(box, others, std::min(std::max(-farthest - lean, room.left - box.x), 0.f),
                              std::max(std::min(farthest - lean, room.right - box.XMax()), 0.f), above <= 0);
    lean += way.x;
    const Vector2 caption = CornerOfCaption({box.width, box.height});
    box = {std::lerp(box.x + way.x, caption.x, _caption.current), std::lerp(box.y + way.y, caption.y, _caption.current),
           box.width, box.height};
    others.push_back(box);
    drawnAt = box;
    order.order -= FloatExtensions::RoundToInt((box.y - origin.y) * ordersPerUnit);
    const Transform2D place = Transform2D::Of({box.x + box.width / 2, box.y + box.height / 2}, 0, {readable, readable});
    if (bubble)
        AddNineSlice(list, *bubble, BubbleCorner, {-size.x / 2, -size.y / 2, size.x, size.y}, place, order,
                     tint * Mix(White, CaptionPlate, _caption.current));
    if (!isCaption) {
        const Vector2 target = speaker        ? (mouth - place.position) * (1 / readable)
                               : above < 0.5f ? Vector2{std::copysign(FarAway, beyond), 0}
                                              : Vector2{-lean / readable, -side.y * FarAway};
        DrawTail(list, place, target, order, tint);
    }
    _text.Draw(list, place, order, pixelsPerUnit * readable, tint, Mix(_color, CaptionText, _caption.current));
}

} // namespace warren
