/*
 * Displays a TextEditBuffer with a label, a caret and a selection, and finds the place in the text
 * for a point on the canvas. The label may show something else than the buffer has: dots for a
 * password, and unconfirmed text at the caret. ByteOf() therefore converts a place in the buffer
 * to a byte of the label, and PlaceOf() converts it back. Scrolling moves the line object inside
 * its parent. FindParts() has to be called before anything else.
 */
#include "ui/TextFieldView.h"

#include "core/TransformExtensions.h"
#include "ui/Child.h"
#include "ui/Label.h"
#include "ui/TextEditBuffer.h"
#include "ui/TextSelection.h"

#include <algorithm>
#include <cmath>

namespace warren {

namespace {

constexpr std::string_view Dot = "•";
constexpr float FarAway = 1e6f;
constexpr float Slack = 1; // added to the width of a line, so that rounding errors don't shrink its text

// Adds one dot for each character that the player sees, not for each byte. A dot has 3 bytes in
// UTF-8, so "äb" with its 3 bytes becomes 2 dots with 6 bytes.
std::string DotsFor(const TextEditBuffer& text, size_t end) {
    std::string dots;
    for (size_t at = 0; at < end; at = text.Next(at))
        dots += Dot;
    return dots;
}

} // namespace

void TextFieldView::FindParts(const Component& field) {
    _line = &Child<Element>(field, "line");
    _caret = &Child<Element>(field, "caret");
    _selection = &Child<TextSelection>(field, "selection");
    _label = &Child<Label>(field, "text");
    _placeholder = TransformExtensions::FindRecursive(field.Owner(), "placeholder");
}

void TextFieldView::Show(const TextEditBuffer& text, const std::string& composed, bool isPassword, Focus focus) {
    _composed = composed;
    _isPassword = isPassword;
    // Restarts the period, so that the caret is visible right after a key press.
    _blink = 0;
    _shown = isPassword ? DotsFor(text, text.Text().size()) : text.Text();
    const size_t composedAt = isPassword ? DotsFor(text, text.Caret()).size() : text.Caret();
    _shown.insert(composedAt, composed);
    _label->SetText(_shown);
    // CaretAt() measures the new text, so the label needs it first. A multi-line label keeps its
    // width.
    if (!text.isMultiLine)
        _label->GetComponent<Element>()->EditPlace().width = _label->CaretAt(_shown.size()).x + Slack;
    if (_placeholder)
        _placeholder->SetActive(_shown.empty());

    // Text that isn't confirmed yet is marked like a selection.
    const size_t composedEnd = composedAt + composed.size();
    if (composed.empty())
        MarkSelection(ByteOf(text, text.SelectionBegin()), ByteOf(text, text.SelectionEnd()));
    else
        MarkSelection(composedAt, composedEnd);
    _selection->Owner().SetActive(focus != Focus::None);

    const Vector2 caret = _label->CaretAt(composedEnd);
    const float height = _caret->GetPlace().height;
    _caret->Owner().SetActive(focus == Focus::Writing);
    _caret->Owner().SetLocalPosition({caret.x, text.isMultiLine ? caret.y + height / 2 : 0, 0});
    if (text.isMultiLine)
        KeepLineInSight(caret.y);
    else
        KeepColumnInSight(focus == Focus::None ? 0 : caret.x);
}

void TextFieldView::MarkSelection(size_t begin, size_t end) const {
    _selection->parts = _label->PartsBetween(begin, end);
}

size_t TextFieldView::ByteOf(const TextEditBuffer& text, size_t place) const {
    const size_t byte = _isPassword ? DotsFor(text, place).size() : place;
    // Places behind the caret are shifted by the unconfirmed text. With the caret at 2 and 3
    // unconfirmed bytes, place 3 is at byte 6, but place 2 stays at 2.
    return place > text.Caret() ? byte + _composed.size() : byte;
}

size_t TextFieldView::PlaceOf(const TextEditBuffer& text, size_t byte) const {
    if (!_isPassword && _composed.empty())
        return byte;
    size_t place = 0;
    // Goes on by characters to the first place that isn't before the byte. In the password "abc",
    // byte 6 leads over 0 and 3 to place 2.
    while (place < text.Text().size() && ByteOf(text, place) < byte)
        place = text.Next(place);
    return place;
}

size_t TextFieldView::PlaceAt(Vector2 position, const TextEditBuffer& text) const {
    const Rect label = _label->GetComponent<Element>()->RectOnCanvas();
    // The label counts from its upper left corner, with y going down into negative numbers.
    return PlaceOf(text, _label->ByteAt({position.x - label.x, position.y - label.YMax()}));
}

size_t TextFieldView::PlaceBeside(const TextEditBuffer& text, int lines) const {
    const Vector2 caret = _label->CaretAt(ByteOf(text, text.Caret()));
    // Uses the height of the caret as the distance between lines; 1 is the line below.
    return PlaceOf(text, _label->ByteAt({caret.x, caret.y - static_cast<float>(lines) * _caret->GetPlace().height}));
}

size_t TextFieldView::LineBegin(const TextEditBuffer& text) const {
    // A point far to the left at the height of the caret gives the beginning of the line as it is
    // displayed.
    return PlaceOf(text, _label->ByteAt({-FarAway, _label->CaretAt(ByteOf(text, text.Caret())).y}));
}

size_t TextFieldView::LineEnd(const TextEditBuffer& text) const {
    return PlaceOf(text, _label->ByteAt({FarAway, _label->CaretAt(ByteOf(text, text.Caret())).y}));
}

void TextFieldView::Blink(float seconds) {
    constexpr float Period = 1;
    _blink = std::fmod(_blink + seconds, Period);
    // Visible in the first half of each period: 0.9 plus 0.2 seconds wraps to 0.1, which shows the
    // caret.
    _caret->tint.a = _blink < Period / 2 ? 1 : 0;
}

void TextFieldView::KeepColumnInSight(float x) const {
    const float room = _line->Size().x;
    // Scrolls only as far as needed. With room for 100 and the caret at 150, an offset of 0
    // becomes 51; if the caret then goes to 30, it becomes 30.
    const float offset = std::clamp(-_line->Owner().LocalPosition().x, std::max(0.f, x + Slack - room), x);
    _line->Owner().SetLocalPosition({room > 0 ? -offset : 0, 0, 0});
}

void TextFieldView::KeepLineInSight(float y) const {
    const float room = _line->Size().y;
    const float half = _caret->GetPlace().height / 2;
    const float least = std::max(0.f, half - y - room);
    // `y` is the middle of the caret's line. With a height of 20, room for 100 and y at -110, the
    // offset stays between 20 and 100. The inner maximum keeps the limits in order if the room is
    // lower than the caret.
    const float offset = std::clamp(_line->Owner().LocalPosition().y, least, std::max(least, -half - y));
    _line->Owner().SetLocalPosition({0, room > 0 ? offset : 0, 0});
}

float TextFieldView::HiddenHeight() const {
    return std::max(0.f, _label->GetComponent<Element>()->Size().y - _line->Size().y);
}

void TextFieldView::Scroll(float way) const {
    // The caret may leave the visible part here; the next Show() brings it back.
    const float offset = std::clamp(_line->Owner().LocalPosition().y + way, 0.f, HiddenHeight());
    _line->Owner().SetLocalPosition({0, offset, 0});
}

} // namespace warren
