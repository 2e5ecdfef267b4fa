#include "ui/TextField.h"

#include "core/BehaviourExtensions.h"
#include "core/TransformExtensions.h"
#include "engine/Record.h"
#include "engine/Scene.h"
#include "ui/Canvas.h"
#include "ui/Child.h"
#include "ui/Label.h"
#include "ui/keys/KeyListenerManager.h"

#include <SDL2/SDL.h>
#include <algorithm>
#include <cmath>

namespace warren {

namespace {

constexpr std::string_view Dot = "•";

#ifdef __APPLE__
constexpr int Command = KMOD_GUI;
constexpr int WholeWords = KMOD_ALT;
#else
constexpr int Command = KMOD_CTRL;
constexpr int WholeWords = KMOD_CTRL;
#endif

} // namespace

const Record<TextField>& TextField::Settings() {
    static const Record<TextField> Fields = {Control::Settings(),
                                             {"text", &TextField::_initialText},
                                             {"maxLength", &TextField::_maxLength},
                                             {"isPassword", &TextField::_isPassword},
                                             {"isReadOnly", &TextField::_isReadOnly}};
    return Fields;
}

void TextField::OnCreate() {
    Control::OnCreate();
    _line = &Child<Element>(*this, "line");
    _selection = &Child<Element>(*this, "selection");
    _caret = &Child<Element>(*this, "caret");
    _label = &Child<Label>(*this, "text");
    _placeholder = TransformExtensions::FindRecursive(Owner(), "placeholder");
    _edited.maxLength = static_cast<size_t>(std::max(_maxLength, 0));
    if (_edited.Text().empty())
        _edited.Set(_initialText);
    Show();
}

void TextField::SetText(std::string_view text) {
    if (text == Text())
        return;
    _edited.Set(text);
    Show();
    onValueChanged.Raise(Text());
}

template<class Edit> void TextField::Change(Edit edit) {
    const std::string before = Text();
    edit();
    _blink = 0;
    Show();
    if (Text() == before)
        return;
    _isEditing = true;
    onValueChanged.Raise(Text());
}

void TextField::Focus() {
    BehaviourExtensions::OnUpdate(*this, [this] { GetComponent<Element>()->GetCanvas()->Select(&Owner()); });
}

// Keys that write mean nothing else meanwhile.
void TextField::KeepKeys(bool keeps) const {
    if (KeyListenerManager* keys = KeyListenerManager::Find(GetScene()))
        keys->SetTyping(keeps);
}

void TextField::OnSelect(bool isByPointer) {
    Control::OnSelect(isByPointer);
    KeepKeys(true);
    _isEditing = true;
    _blink = 0;
    if (CanWrite())
        SDL_StartTextInput();
    if (!isByPointer)
        _edited.SelectAll();
    Show();
}

void TextField::OnDeselect(bool isByPointer) {
    Control::OnDeselect(isByPointer);
    KeepKeys(false);
    SDL_StopTextInput();
    _composed.clear();
    _edited.MoveTo(_edited.Caret());
    Show();
    EndEdit();
}

// A field that goes with its screen was left by nobody.
void TextField::OnDisable() {
    if (IsSelected())
        KeepKeys(false);
    _isEditing = false;
    if (IsSelected())
        SDL_StopTextInput();
    Control::OnDisable();
}

void TextField::OnSubmit() {
    EndEdit();
}

void TextField::EndEdit() {
    if (std::exchange(_isEditing, false))
        onEndEdit.Raise(Text());
}

bool TextField::HandleText(const SDL_Event& event) {
    switch (event.type) {
    case SDL_KEYDOWN:
        return HandleKey(event);
    case SDL_TEXTINPUT:
        if (CanWrite()) {
            _composed.clear();
            Change([&] { _edited.Insert(event.text.text); });
        }
        return true;
    case SDL_TEXTEDITING:
        if (CanWrite()) {
            _composed = event.edit.text;
            Show();
        }
        return true;
    default:
        return false;
    }
}

bool TextField::HandleShortcut(int key) {
    const auto copy = [this] {
        if (_edited.HasSelection() && !_isPassword)
            SDL_SetClipboardText(std::string(_edited.Selected()).c_str());
    };
    switch (key) {
    case SDLK_a:
        Change([this] { _edited.SelectAll(); });
        return true;
    case SDLK_c:
        copy();
        return true;
    case SDLK_x:
        copy();
        if (CanWrite() && !_isPassword && _edited.HasSelection())
            Change([this] { _edited.EraseLeft(); });
        return true;
    case SDLK_v:
        if (CanWrite()) {
            char* text = SDL_GetClipboardText();
            Change([&] { _edited.Insert(text ? text : ""); });
            SDL_free(text);
        }
        return true;
    default:
        return false;
    }
}

// Letters come as text, but their keys belong here too: nobody else is to take them for an order.
bool TextField::HandleKey(const SDL_Event& event) {
    const SDL_Keysym& key = event.key.keysym;
    const bool isSelecting = key.mod & KMOD_SHIFT;
    const bool byWord = key.mod & WholeWords;
    switch (key.sym) {
    case SDLK_LEFT:
        Change([&] { _edited.MoveLeft(isSelecting, byWord); });
        return true;
    case SDLK_RIGHT:
        Change([&] { _edited.MoveRight(isSelecting, byWord); });
        return true;
    case SDLK_HOME:
        Change([&] { _edited.MoveTo(0, isSelecting); });
        return true;
    case SDLK_END:
        Change([&] { _edited.MoveTo(Text().size(), isSelecting); });
        return true;
    case SDLK_BACKSPACE:
    case SDLK_DELETE:
        if (CanWrite())
            Change([&] { key.sym == SDLK_DELETE ? _edited.EraseRight(byWord) : _edited.EraseLeft(byWord); });
        return true;
    case SDLK_RETURN:
    case SDLK_ESCAPE:
    case SDLK_TAB:
        return false;
    default:
        if (key.mod & Command)
            return HandleShortcut(key.sym);
        return !(key.sym & SDLK_SCANCODE_MASK);
    }
}

std::string TextField::Shown(size_t begin, size_t end) const {
    if (!_isPassword)
        return Text().substr(begin, end - begin);
    std::string dots;
    for (size_t at = begin; at < end; at = _edited.Next(at))
        dots += Dot;
    return dots;
}

float TextField::XOf(size_t place) const {
    return _label->WidthOf(Shown(0, place));
}

size_t TextField::PlaceAt(Vector2 position) const {
    const float x = position.x - _line->RectOnCanvas().x;
    size_t place = 0;
    float before = 0;
    while (place < Text().size()) {
        const size_t next = _edited.Next(place);
        const float behind = XOf(next);
        if (x < (before + behind) / 2)
            break;
        place = next;
        before = behind;
    }
    return place;
}

void TextField::OnPointerDown(const PointerEvent& event) {
    Control::OnPointerDown(event);
    if (!IsInteractable())
        return;
    const bool isSelecting = IsSelected() && SDL_GetModState() & KMOD_SHIFT;
    Change([&] { _edited.MoveTo(PlaceAt(event.position), isSelecting); });
}

void TextField::OnDrag(const PointerEvent& event) {
    Change([&] { _edited.MoveTo(PlaceAt(event.position), true); });
}

void TextField::Update() {
    if (!IsSelected())
        return;
    constexpr float Period = 1;
    _blink = std::fmod(_blink + GetScene().clock.unscaledDelta, Period);
    _caret->tint.a = _blink < Period / 2 ? 1 : 0;
}

void TextField::Show() {
    if (!_label)
        return;
    const size_t caret = _edited.Caret();
    const std::string before = Shown(0, caret);
    const std::string shown = before + _composed + Shown(caret, Text().size());
    _label->SetText(shown);
    constexpr float Slack = 1; // so that no rounding shrinks it
    _label->GetComponent<Element>()->EditPlace().width = _label->WidthOf(shown) + Slack;
    if (_placeholder)
        _placeholder->SetActive(shown.empty());

    const float x = _label->WidthOf(before + _composed);
    _caret->Owner().SetActive(IsSelected() && !_isReadOnly);
    _caret->EditPlace().margin.left = x;
    // What is being composed is marked like a selection.
    const float begin = _composed.empty() ? XOf(_edited.SelectionBegin()) : _label->WidthOf(before);
    const float end = _composed.empty() ? XOf(_edited.SelectionEnd()) : x;
    _selection->Owner().SetActive(end > begin && IsSelected());
    _selection->EditPlace().margin.left = begin;
    _selection->EditPlace().width = std::max(end - begin, 1.f);

    // The line slides so that the caret is always seen.
    const float room = _line->Size().x;
    float offset = -_line->Owner().LocalPosition().x;
    offset = std::clamp(offset, std::max(0.f, x + Slack - room), x);
    _line->Owner().SetLocalPosition({IsSelected() && room > 0 ? -offset : 0, 0, 0});
}

} // namespace warren
