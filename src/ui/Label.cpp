/*
 * Shows a text, the result of a function, or a term with its parameters filled in, made to fit its
 * element. Setters call Change, which marks the shown text as outdated; LaidOut builds it again
 * when it is next needed. Measuring and drawing share the one `_laidOut`, so whatever lays out at
 * another size also makes the next Draw fit the text again. Fit first shrinks the text and then,
 * if it has words, may cut it.
 */
#include "ui/Label.h"

#include "engine/Record.h"
#include "engine/Utf16.h"
#include "engine/text/Markup.h"
#include "engine/text/Terms.h"
#include "ui/Canvas.h"
#include "ui/ColorPalette.h"

#include <algorithm>
#include <cctype>
#include <utility>

namespace warren {

namespace {

// Replaces each {NAME} by its value. Braces inside the values stay as they are.
template<class Params> std::string Filled(std::string_view text, const Params& params, bool isRich) {
    // Works in one pass from left to right: with A = 3 and no parameter B, "{A}/{B}" becomes
    // "3/{B}".
    std::string filled;
    while (!text.empty()) {
        const size_t begin = std::min(text.find('{'), text.size());
        filled += text.substr(0, begin);
        text.remove_prefix(begin);
        const size_t end = text.find('}');
        // Here the text is empty or starts with '{', so a closing brace is at index 1 or later and
        // the name lies between the two.
        const auto param =
            end == text.npos ? params.end() : std::ranges::find(params, text.substr(1, end - 1), [](const auto& each) {
                return std::string_view(each.name);
            });
        if (param != params.end()) {
            // In rich text a plain value is escaped, so that its characters aren't taken for
            // markup.
            filled += isRich && !param->isMarkup ? Markup::Escape(param->Shown()) : param->Shown();
            text.remove_prefix(end + 1);
        } else if (!text.empty()) {
            // For an unknown name or an unclosed brace only the brace is copied, so in "{x {A}"
            // the parameter A is still found.
            filled += '{';
            text.remove_prefix(1);
        }
    }
    return filled;
}

bool Fits(const Text& text, Vector2 room) {
    constexpr float Slack = 0.01f; // tolerance for rounding errors
    return text.Size().x <= room.x + Slack && text.Size().y <= room.y + Slack;
}

// Whether the text has letters. A number is never shortened, because it would look like a different number.
bool HasWords(std::string_view text) {
    // Each byte of a non-ASCII character has its top bit set and counts as a letter. "1,250" has
    // no words, but "12 €" does.
    return std::ranges::any_of(
        text, [](char byte) { return (byte & 0x80) || std::isalpha(static_cast<unsigned char>(byte)); });
}

// Cuts the text to fit and adds an ellipsis. Returns the fraction of the text that is left.
float Shorten(Text& laidOut, std::string_view text, const TextStyle& style, Vector2 room) {
    const std::u16string units = ToUtf16(text);
    const auto isTooLong = [&](size_t length) {
        // 0xd800 to 0xdbff is the first half of a surrogate pair. It is dropped if the cut would
        // separate it from the second half.
        const bool isHalfLetter = (units[length - 1] & 0xfc00) == 0xd800;
        std::string begin = FromUtf16(std::u16string_view(units).substr(0, length - isHalfLetter));
        begin.erase(begin.find_last_not_of(' ') + 1);
        laidOut.Set(begin + "…", style);
        return !Fits(laidOut, room);
    };
    size_t length = 1; // keeps at least one character, even if that doesn't fit
    // Binary search between a length that fits and one that doesn't. If 6 of 10 units fit, it
    // tries 5, 7 and 6, and stops with `length` at 6 and `tooLong` at 7.
    for (size_t tooLong = units.size(); length + 1 < tooLong;) {
        const size_t middle = (length + tooLong) / 2;
        (isTooLong(middle) ? tooLong : length) = middle;
    }
    // The last length tried may have been too long, so the chosen one is laid out again.
    isTooLong(length);
    return static_cast<float>(length) / static_cast<float>(units.size());
}

} // namespace

const Record<Label>& Label::Settings() {
    static const Record<Label> Fields = {Graphic::Settings(),
                                         {"text", &Label::_text},
                                         {"term", &Label::_term},
                                         {"outline", &Label::_outlineName},
                                         {"size", &Label::_size},
                                         {"align", &Label::_align},
                                         {"isBold", &Label::_isBold},
                                         {"isRich", &Label::_isRich},
                                         {"isWrapped", &Label::_isWrapped},
                                         {"isWritten", &Label::_isWritten}};
    return Fields;
}

void Label::SetWords(std::string_view text, bool isRich) {
    if (_text == text && !_words && !IsTerm() && _isTextRich == isRich)
        return;
    _text = text;
    _words = {};
    _term.clear();
    _isTextRich = isRich;
    Change();
}

void Label::SetText(std::string_view text) {
    SetWords(text, false);
}

void Label::SetText(Words words) {
    // Must come before the assignment, because SetWords resets `_words`.
    SetWords({}, false);
    _words = std::move(words);
    Change();
}

void Label::SetRichText(std::string_view text) {
    SetWords(text, true);
}

void Label::SetTerm(std::string_view term) {
    if (_term == term)
        return;
    _term = term;
    // The parameters are kept, so they can be set before or after the term.
    _text.clear();
    _words = {};
    Change();
}

void Label::SetParam(std::string_view name, std::string_view value) {
    Set({.name = std::string(name), .value = std::string(value), .isMarkup = false, .words = {}});
}

void Label::SetParam(std::string_view name, Words words) {
    Set({.name = std::string(name), .value = {}, .isMarkup = false, .words = std::move(words)});
}

void Label::SetRichParam(std::string_view name, std::string_view markup) {
    // Makes the whole term rich from now on; its plain parameters are then escaped.
    _isRich = true;
    Set({.name = std::string(name), .value = std::string(markup), .isMarkup = true, .words = {}});
}

void Label::Set(Param value) {
    // A parameter with words counts as changed each time, since a function may return something
    // new. Equal plain values cause no new layout.
    const auto param = std::ranges::find(_params, value.name, &Param::name);
    if (param == _params.end())
        _params.push_back(std::move(value));
    else if (param->words || value.words || param->value != value.value || param->isMarkup != value.isMarkup)
        *param = std::move(value);
    else
        return;
    Change();
}

void Label::Change() {
    // An empty language differs from the current one, which makes LaidOut fetch the text again and
    // Draw fit it again.
    _shownLanguage.clear();
    Invalidate();
}

std::string Label::Shown() const {
    // Parameters apply to terms only; braces in other texts are shown as they are.
    if (!IsTerm())
        return _words ? _words() : _text;
    return Filled(MediaOf(*this).terms.Get(_term), _params, _isRich);
}

TextStyle Label::StyleFor(float width, float size) const {
    const CanvasMedia& media = MediaOf(*this);
    return {.size = size,
            .width = _isWrapped ? width : 0,
            .align = _align,
            .isBold = _isBold,
            .isRich = IsTerm() ? _isRich : _isTextRich,
            .isWritten = _isWritten,
            .outline = _outlineName.empty() ? std::nullopt : std::optional(media.palette.Get(_outlineName)),
            .language = media.terms.language};
}

Text& Label::LaidOut(float width, float size) {
    const CanvasMedia& media = MediaOf(*this);
    if (!_laidOut)
        _laidOut.emplace(media.fonts);
    if (_shownLanguage != media.terms.language) {
        _shown = Shown();
        _shownLanguage = media.terms.language;
    }
    // No element has this size, so the next Draw calls Fit. Fit sets the real size after its last
    // layout.
    _fittedTo = {-1, -1};
    _laidOut->Set(_shown, StyleFor(width, size));
    return *_laidOut;
}

float Label::WishWidth() {
    // 0 is also the width that StyleFor uses for text that isn't wrapped, so this measures
    // unbroken lines.
    return LaidOut(0, _size).Size().x;
}

float Label::WishHeight(float width) {
    return LaidOut(width, _size).Size().y;
}

Vector2 Label::CaretAt(size_t byte) {
    const Text& text = LaidOut(GetComponent<Element>()->Size().x, _size);
    const Vector2 caret = text.CaretAt(byte);
    // Text measures from its middle, the result from its upper left corner, with y negative below
    // it: in a text of 100 x 20, (-50, 10) becomes (0, 0).
    return {caret.x + text.Size().x / 2, caret.y - text.Size().y / 2};
}

size_t Label::ByteAt(Vector2 point) {
    const Text& text = LaidOut(GetComponent<Element>()->Size().x, _size);
    // The reverse of the shift in CaretAt.
    return text.ByteAt({point.x - text.Size().x / 2, point.y + text.Size().y / 2});
}

std::vector<Rect> Label::PartsBetween(size_t begin, size_t end) {
    const Text& text = LaidOut(GetComponent<Element>()->Size().x, _size);
    std::vector<Rect> parts = text.PartsBetween(begin, end);
    for (Rect& part : parts) {
        part.x += text.Size().x / 2;
        part.y -= text.Size().y / 2;
    }
    return parts;
}

void Label::Fit(Vector2 room) {
    constexpr float Step = 0.93f;
    constexpr float Smallest = 0.4f;
    // A text with words isn't shrunk further than this, but shortened, because tiny text beside other labels looks like
    // a mistake.
    constexpr float SmallestOfWords = 0.7f;
    const std::string shown = Shown();
    // Rich text isn't cut, because the cut could fall inside its markup.
    const bool mayBeShortened = !(IsTerm() ? _isRich : _isTextRich) && !_isWritten && HasWords(shown);
    const float smallest = mayBeShortened ? SmallestOfWords : Smallest;
    _shrunkTo = 1;
    // Lays out at least once, which the lines below rely on. With words the factors are 1, 0.93,
    // 0.86, 0.80, 0.75 and finally 0.7; a number goes on down to 0.4 and stays at that size even
    // if it doesn't fit.
    while (!Fits(LaidOut(room.x, _size * _shrunkTo), room) && _shrunkTo > smallest)
        _shrunkTo = std::max(_shrunkTo * Step, smallest);
    // The factor also counts what was cut off: 0.7 with 6 of 10 units left gives 0.42.
    if (mayBeShortened && !Fits(*_laidOut, room))
        _shrunkTo *= Shorten(*_laidOut, shown, StyleFor(room.x, _size * _shrunkTo), room);
    _fittedTo = room;
}

Transform2D Label::PlaceOfText(const Transform2D& middle, Vector2 size) const {
    // For an element 200 wide and a text of 120, 80 is spare. Left alignment moves the middle by
    // -40, so the text begins at -100, the element's left edge.
    const float spare = size.x - _laidOut->Size().x;
    const float share = _align == TextAlign::Left ? -0.5f : _align == TextAlign::Right ? 0.5f : 0;
    return middle * Transform2D::Of({spare * share, 0});
}

void Label::Draw(const Painter& painter) {
    if (painter.size != _fittedTo || _shownLanguage != MediaOf(*this).terms.language)
        Fit(painter.size);
    Color color = GetColor();
    // Moves the alpha from the colour to the tint: a colour with alpha 0.5 becomes opaque, and the
    // tint takes the factor 0.5.
    const Color tint = painter.tint * Color{1, 1, 1, std::exchange(color.a, 1.f)};
    _laidOut->Draw(painter.list, PlaceOfText(painter.Middle(), painter.size), painter.order, painter.pixelsPerUnit,
                   tint, color, isOneColored);
}

std::string Label::LinkAt(Vector2 position) const {
    const Element& element = *GetComponent<Element>();
    // Before the first layout there is nothing to hit.
    if (!_laidOut)
        return {};
    const Vector2 size = element.Size();
    // Must match the placement in Draw, or links would be found beside the letters shown.
    const Transform2D place = PlaceOfText(element.ToCanvas() * Transform2D::Of(size * 0.5f), size);
    return std::string(_laidOut->LinkAt(Inverse(place, position)));
}

} // namespace warren
