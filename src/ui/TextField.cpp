/*
 * Connects a text buffer with SDL events, the pointer and the view. Most edits go through
 * Change(), which runs the edit, shows the result and raises onValueChanged if the text is
 * different. Selecting the field starts text input and reserves the keys for typing; deselecting
 * or disabling it has to undo both. `_isEditing` decides whether onEndEdit is still due, and
 * `_isUntouched` keeps the whole text selected during the first click. Unconfirmed text of an
 * input method stays outside the buffer until it arrives as a text event.
 */
#include "ui/TextField.h"

#include "core/BehaviourExtensions.h"
#include "core/InputDeviceChangeListener.h"
#include "engine/Record.h"
#include "engine/Scene.h"
#include "engine/input/ShortcutKey.h"
#include "ui/Canvas.h"
#include "ui/SelectionExtensions.h"
#include "ui/keys/KeyListenerManager.h"
#include "ui/keys/OnScreenKeyboard.h"

#include <SDL2/SDL.h>
#include <algorithm>
#include <cmath>

namespace warren {

namespace {

#ifdef __APPLE__
constexpr int Command = KMOD_GUI;
constexpr int WholeWords = KMOD_ALT;
#else
constexpr int Command = KMOD_CTRL;
// Here one key serves both purposes. HandleKey() treats arrows, Home, End and the deleting keys
// before it looks for shortcuts, so they don't collide.
constexpr int WholeWords = KMOD_CTRL;
#endif

} // namespace

const Record<TextField>& TextField::Settings() {
    static const Record<TextField> Fields = {Control::Settings(),
                                             {"text", &TextField::_initialText},
                                             {"maxLength", &TextField::_maxLength},
                                             {"isPassword", &TextField::_isPassword},
                                             {"isMultiLine", &TextField::_isMultiLine},
                                             {"isReadOnly", &TextField::_isReadOnly}};
    return Fields;
}

void TextField::OnCreate() {
    Control::OnCreate();
    _view.FindParts(*this);
    // From now on Show() may use the view, whose parts have just been found.
    _isReady = true;
    _buffer.isMultiLine = _isMultiLine;
    // A negative limit becomes 0, which means no limit.
    _buffer.maxLength = static_cast<size_t>(std::max(_maxLength, 0));
    // SetText() may have been called before creation; that text takes precedence over the one from
    // the template.
    if (_buffer.Text().empty())
        _buffer.Set(_initialText);
    Show();
}

void TextField::SetText(std::string_view text) {
    // Setting the same text again keeps the caret and raises nothing, so a listener may write the
    // value back without an endless loop.
    if (text == Text())
        return;
    _buffer.Set(text);
    Show();
    onValueChanged.Raise(Text());
}

template<class Edit> void TextField::Change(Edit edit) {
    // Has to be a copy, because Text() refers to the buffer that the edit changes.
    const std::string before = Text();
    _isUntouched = false;
    edit();
    Show();
    // Moving the caret or selecting needs Show(), but isn't a change of the value.
    if (Text() == before)
        return;
    // Confirming ends the edit while the field may stay selected. Typing after that begins a new
    // one, so that onEndEdit is raised again.
    _isEditing = true;
    // Forgets the last press: a quick press after typing is intended, and isn't the second click of a double click.
    GetComponent<Element>()->GetCanvas()->lastPress = {};
    onValueChanged.Raise(Text());
}

void TextField::Focus() {
    BehaviourExtensions::OnUpdate(*this, [this] {
        LoggingSelector::SelectAnywhere(*GetComponent<Element>()->GetCanvas(), &Owner(), "TextField.Focus");
    });
}

void TextField::ContinueEditing() {
    // Undoes what OnSelect() has prepared for a single-line field, so it has to be called after
    // the selection.
    _isUntouched = false;
    _buffer.MoveTo(Text().size());
    Show();
}

// While the player types, other listeners don't get the keys that are used for text.
void TextField::ReserveKeysForTyping(bool keeps) const {
    if (KeyListenerManager* keys = KeyListenerManager::Find(GetScene()))
        keys->SetTyping(!keeps ? Typing::None : _isMultiLine ? Typing::Lines : Typing::Line);
}

void TextField::OnSelect(bool isByPointer) {
    Control::OnSelect(isByPointer);
    ReserveKeysForTyping(true);
    _isEditing = true;
    if (CanWrite())
        SDL_StartTextInput();
    // A multi-line field keeps its caret, since typing over a long text by accident would be worse
    // than one more key press.
    _isUntouched = !_isMultiLine;
    if (_isUntouched)
        _buffer.SelectAll();
    Show();
}

void TextField::OnDeselect(bool isByPointer) {
    Control::OnDeselect(isByPointer);
    ReserveKeysForTyping(false);
    SDL_StopTextInput();
    _composed.clear();
    // Moving the caret to where it is drops the selection.
    _buffer.MoveTo(_buffer.Caret());
    Show();
    EndEdit();
}

// A field that disappears with its screen doesn't raise onEndEdit.
void TextField::OnDisable() {
    // Cleared before the base class is called, so that a deselection during OnDisable() finds no
    // edit to end.
    _isEditing = false;
    // The typing mode belongs to the whole scene. A field that isn't selected must not end the
    // typing in another one.
    if (IsSelected()) {
        ReserveKeysForTyping(false);
        SDL_StopTextInput();
    }
    Control::OnDisable();
}

void TextField::OnSubmit() {
    const InputDeviceChangeListener* devices = InputDeviceChangeListener::Instance();
    // With a controller, submitting opens the keyboard on the screen, and the text is confirmed
    // through the callback.
    if (CanWrite() && devices && devices->lastDeviceClass == DeviceClass::Controller)
        OnScreenKeyboard::Open(*this, [this] { Confirm(); });
    else
        Confirm();
}

void TextField::Confirm() {
    // onEndEdit comes before onConfirm. Confirming twice without a change raises onEndEdit once,
    // but onConfirm twice.
    EndEdit();
    onConfirm.Raise();
}

void TextField::EndEdit() {
    // The flag is cleared before the event is raised, so a listener that deselects the field
    // doesn't cause a second onEndEdit.
    if (std::exchange(_isEditing, false))
        onEndEdit.Raise(Text());
}

bool TextField::HandleText(const SDL_Event& event) {
    // Each event resets the flag. If a shortcut produces no text, the next key press clears it,
    // and the character typed then isn't lost.
    const bool isShortcutsText = std::exchange(_ignoresNextText, false);
    switch (event.type) {
    case SDL_KEYDOWN:
        return HandleKey(event);
    case SDL_TEXTINPUT:
        if (CanWrite() && !isShortcutsText) {
            // Has to be cleared before Change() shows the field, or the text would appear twice,
            // confirmed and unconfirmed.
            _composed.clear();
            Change([&] { _buffer.Insert(event.text.text); });
        }
        return true;
    case SDL_TEXTEDITING:
        if (CanWrite()) {
            // Only displayed: the buffer stays as it is, and onValueChanged isn't raised.
            _composed = event.edit.text;
            Show();
        }
        return true;
    default:
        return false;
    }
}

bool TextField::HandleShortcut(Key key) {
    const auto copy = [this] {
        if (_buffer.HasSelection() && !_isPassword)
            SDL_SetClipboardText(std::string(_buffer.Selected()).c_str());
    };
    switch (key) {
    case Key::A:
        Change([this] { _buffer.SelectAll(); });
        return true;
    case Key::C:
        copy();
        return true;
    case Key::X:
        copy();
        // With a selection, EraseLeft() removes just that. Without one it would delete the
        // character before the caret, hence the check.
        if (CanWrite() && !_isPassword && _buffer.HasSelection())
            Change([this] { _buffer.EraseLeft(); });
        return true;
    case Key::V:
        if (CanWrite()) {
            char* text = SDL_GetClipboardText();
            Change([&] { _buffer.Insert(text ? text : ""); });
            // SDL allocates the clipboard text, and the caller has to free it.
            SDL_free(text);
        }
        return true;
    default:
        return false;
    }
}

// Characters arrive as text events. Their key events are consumed here, so that they don't trigger shortcuts elsewhere.
bool TextField::HandleKey(const SDL_Event& event) {
    const SDL_Keysym& key = event.key.keysym;
    const bool isSelecting = key.mod & KMOD_SHIFT;
    const bool byWord = key.mod & WholeWords;
    switch (key.sym) {
    case SDLK_LEFT:
        Change([&] { _buffer.MoveLeft(isSelecting, byWord); });
        return true;
    case SDLK_RIGHT:
        Change([&] { _buffer.MoveRight(isSelecting, byWord); });
        return true;
    case SDLK_HOME:
        Change([&] { _buffer.MoveTo(byWord ? 0 : _view.LineBegin(_buffer), isSelecting); });
        return true;
    case SDLK_END:
        Change([&] { _buffer.MoveTo(byWord ? Text().size() : _view.LineEnd(_buffer), isSelecting); });
        return true;
    case SDLK_BACKSPACE:
    case SDLK_DELETE:
        if (CanWrite())
            Change([&] { key.sym == SDLK_DELETE ? _buffer.EraseRight(byWord) : _buffer.EraseLeft(byWord); });
        return true;
    case SDLK_UP:
    case SDLK_DOWN:
        // A single-line field has no use for these keys and leaves them to other listeners, as it
        // does with Return.
        if (!_isMultiLine)
            return false;
        Change([&] { _buffer.MoveTo(_view.PlaceBeside(_buffer, key.sym == SDLK_UP ? -1 : 1), isSelecting); });
        return true;
    case SDLK_RETURN:
        if (_isMultiLine && CanWrite())
            Change([&] { _buffer.Insert("\n"); });
        return _isMultiLine;
    case SDLK_ESCAPE:
        if (onCancel.HasListeners())
            onCancel.Raise();
        else
            LoggingSelector::SelectAnywhere(*GetComponent<Element>()->GetCanvas(), nullptr, "TextField.HandleKey");
        return true;
    case SDLK_TAB:
        return false;
    default:
        if (key.mod & Command && !(key.mod & KMOD_ALT)) { // Ctrl+Alt is the same as AltGr, which types characters
            _ignoresNextText = key.sym > 0x7F;            // keeps Ctrl with a Cyrillic letter from typing the letter
            return HandleShortcut(ShortcutKeyOf(key));
        }
        // SDL sets this bit in the codes of keys without a character, such as F5, which are passed
        // on. A letter is consumed, and its text event follows.
        return !(key.sym & SDLK_SCANCODE_MASK);
    }
}

void TextField::OnPointerDown(const PointerEvent& event) {
    Control::OnPointerDown(event);
    // The click that selects a single-line field leaves all of its text selected. OnPointerUp()
    // ends this state, so the next click sets the caret.
    if (!IsInteractable() || (IsSelected() && _isUntouched))
        return;
    const bool isSelecting = IsSelected() && SDL_GetModState() & KMOD_SHIFT;
    Change([&] { _buffer.MoveTo(_view.PlaceAt(event.position, _buffer), isSelecting); });
}

void TextField::OnPointerUp(const PointerEvent& event) {
    Control::OnPointerUp(event);
    _isUntouched = false;
}

void TextField::OnBeginDrag(const PointerEvent& event) {
    // OnPointerDown() hasn't set the caret in this case, so the selection would start at the
    // beginning of the text. It has to start where the button was pressed, not where the drag was
    // noticed.
    if (_isUntouched)
        _buffer.MoveTo(_view.PlaceAt(event.pressedAt, _buffer));
}

void TextField::OnDrag(const PointerEvent& event) {
    Change([&] { _buffer.MoveTo(_view.PlaceAt(event.position, _buffer), true); });
}

void TextField::OnWheel(const PointerEvent& event) {
    constexpr float Step = 40;
    // A wheel value of 1 changes the offset by -40, back towards the first line.
    _view.Scroll(-event.wheel.y * Step);
}

// Leaves wheel events to the page if all of the text is visible, and drag gestures if the field isn't selected.
bool TextField::Wants(Gesture gesture) const {
    if (gesture == Gesture::Drag)
        return IsSelected();
    return gesture != Gesture::Wheel || (_buffer.isMultiLine && _view.HiddenHeight() > 0);
}

// A single-line field leaves vertical drags to the page, which scrolls.
bool TextField::Follows(Vector2 way) const {
    return _isMultiLine || std::abs(way.x) > std::abs(way.y);
}

void TextField::Update() {
    if (IsSelected())
        _view.Blink(GetScene().clock.unscaledDelta);
}

void TextField::Show() {
    // SetText() can be called before OnCreate() has found the parts of the view.
    if (!_isReady)
        return;
    const auto focus = !IsSelected() ? TextFieldView::Focus::None
                       : _isReadOnly ? TextFieldView::Focus::Reading
                                     : TextFieldView::Focus::Writing;
    _view.Show(_buffer, _composed, _isPassword, focus);
}

} // namespace warren
