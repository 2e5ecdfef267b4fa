#pragma once

#include "engine/input/Key.h"
#include "ui/Control.h"
#include "ui/TextEditBuffer.h"
#include "ui/TextFieldView.h"

#include <string>
#include <string_view>

union SDL_Event;

namespace warren {

// A text that the player edits while the field is selected. Keys that it doesn't use go to other listeners. When a
// single-line field is selected, so is all of its text, so that typing replaces it; a second click sets the caret. The
// template has a child "line" with "text", "selection" and "caret" in it, and a "placeholder", which is visible while
// there is no text.
class TextField final : public Control {
public:
    Event<const std::string&> onValueChanged; // raised when the text changes, by the player or by code
    Event<const std::string&> onEndEdit;      // raised when the player has confirmed the text or left the field
    Event<> onConfirm;                        // raised when the player has confirmed the text
    Event<> onCancel;                         // raised by Escape; without listeners, Escape deselects the field

    static const Record<TextField>& Settings();

    const std::string& Text() const { return _buffer.Text(); }
    void SetText(std::string_view text);

    // Selects the field in the next frame.
    void Focus();

    // Moves the caret to the end and selects no text, so that the player can continue after an interruption.
    void ContinueEditing();

    // Handles an event while the field is selected. Returns true if the event belongs to the text.
    bool HandleText(const SDL_Event& event);

    void OnCreate() override;
    void OnDisable() override;
    void Update() override;
    void OnSelect(bool isByPointer) override;
    void OnDeselect(bool isByPointer) override;
    void OnSubmit() override;
    bool Wants(Gesture gesture) const override;
    bool Follows(Vector2 way) const override;
    void OnPointerDown(const PointerEvent& event) override;
    void OnPointerUp(const PointerEvent& event) override;
    void OnBeginDrag(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;
    void OnWheel(const PointerEvent& event) override;

private:
    void ReserveKeysForTyping(bool keeps) const;
    bool HandleKey(const SDL_Event& event);
    bool HandleShortcut(Key key);
    bool CanWrite() const { return IsInteractable() && !_isReadOnly; }
    template<class Edit> void Change(Edit edit);
    void Confirm();
    void EndEdit();
    void Show();

    TextEditBuffer _buffer;
    std::string _composed; // text of an input method that isn't confirmed yet
    std::string _initialText;
    int _maxLength = 0;
    bool _isPassword = false;
    bool _isReadOnly = false;
    bool _isEditing = false;       // the player has begun to edit and hasn't finished
    bool _isUntouched = false;     // selected with all of its text; the player hasn't typed or clicked yet
    bool _ignoresNextText = false; // the next text event belongs to a shortcut and is ignored
    bool _isMultiLine = false;
    bool _isReady = false;
    TextFieldView _view;
};

} // namespace warren
