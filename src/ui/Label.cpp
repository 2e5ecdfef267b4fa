#include "ui/Label.h"

#include "engine/Record.h"
#include "engine/text/Markup.h"
#include "engine/text/Terms.h"
#include "ui/Canvas.h"
#include "ui/ColorPalette.h"

#include <algorithm>

namespace warren {

namespace {

void ReplaceAll(std::string& text, std::string_view part, std::string_view with) {
    for (size_t at = text.find(part); at != text.npos; at = text.find(part, at + with.size()))
        text.replace(at, part.size(), with);
}

} // namespace

const Record<Label>& Label::Settings() {
    static const Record<Label> Fields = {Component::Settings(),
                                         {"text", &Label::_text},
                                         {"term", &Label::_term},
                                         {"color", &Label::_colorName},
                                         {"outline", &Label::_outlineName},
                                         {"size", &Label::_size},
                                         {"align", &Label::_align},
                                         {"isBold", &Label::_isBold},
                                         {"isRich", &Label::_isRich},
                                         {"isWrapped", &Label::_isWrapped}};
    return Fields;
}

// Whoever holds it may have given it a text or a colour already.
void Label::OnCreate() {
    const ColorPalette& palette = GetCanvas().Media().palette;
    if (!_colorName.empty() && GetColor() == White)
        SetColor(palette.Get(_colorName));
    if (!_outlineName.empty())
        _outline = palette.Get(_outlineName);
    if (_source.empty()) {
        _isTerm = !_term.empty();
        _source = _isTerm ? _term : _text;
    }
}

void Label::SetText(std::string_view text) {
    if (_source == text && !_isTerm)
        return;
    _source = text;
    _isTerm = false;
    Change();
}

void Label::SetTerm(std::string_view term) {
    if (_source == term && _isTerm)
        return;
    _source = term;
    _isTerm = true;
    Change();
}

void Label::SetParam(std::string_view name, std::string_view value) {
    auto param = std::ranges::find(_params, name, &Param::name);
    if (param == _params.end())
        param = _params.insert(param, {std::string(name), {}});
    else if (param->value == value)
        return;
    param->value = value;
    Change();
}

void Label::SetSize(float size) {
    _size = size;
    Change();
}

void Label::Change() {
    _shownLanguage.clear();
    Invalidate();
}

std::string Label::Shown() const {
    if (!_isTerm)
        return _source;
    std::string shown(GetCanvas().Media().terms.Get(_source));
    for (const Param& param : _params)
        ReplaceAll(shown, "{" + param.name + "}", _isRich ? Markup::Escape(param.value) : param.value);
    return shown;
}

Text& Label::LaidOut(float width, float size) {
    const CanvasMedia& media = GetCanvas().Media();
    if (!_laidOut)
        _laidOut.emplace(media.fonts);
    if (_shownLanguage != media.terms.language) {
        _shown = Shown();
        _shownLanguage = media.terms.language;
        _fittedTo = {-1, -1};
    }
    _laidOut->Set(_shown, {.size = size,
                           .width = _isWrapped ? width : 0,
                           .align = _align,
                           .isBold = _isBold,
                           .isRich = _isRich && _isTerm,
                           .outline = _outline,
                           .language = _shownLanguage});
    return *_laidOut;
}

float Label::WishWidth() {
    _fittedTo = {-1, -1};
    return LaidOut(0, _size).Size().x;
}

float Label::WishHeight(float width) {
    _fittedTo = {-1, -1};
    return LaidOut(width, _size).Size().y;
}

void Label::Fit(Vector2 room) {
    constexpr float Step = 0.93f;
    constexpr float Smallest = 0.4f;
    constexpr float Slack = 0.01f; // what rounding may add
    const auto fits = [&](const Text& text) {
        return text.Size().x <= room.x + Slack && text.Size().y <= room.y + Slack;
    };
    _shrunkTo = 1;
    while (!fits(LaidOut(room.x, _size * _shrunkTo)) && _shrunkTo > Smallest)
        _shrunkTo *= Step;
    _fittedTo = room;
}

void Label::Draw(const Painter& painter) {
    const std::string& language = GetCanvas().Media().terms.language;
    if (painter.size != _fittedTo || _shownLanguage != language)
        Fit(painter.size);
    const float spare = painter.size.x - _laidOut->Size().x;
    const float share = _align == TextAlign::Left ? -0.5f : _align == TextAlign::Right ? 0.5f : 0;
    const Transform2D place = painter.Middle() * Transform2D::Of({spare * share, 0});
    _laidOut->Draw(painter.list, place, painter.order, painter.pixelsPerUnit, GetColor() * painter.tint);
}

} // namespace warren
