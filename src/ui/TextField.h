#pragma once

#include "engine/input/Key.h"
#include "ui/Control.h"
#include "ui/TextEditBuffer.h"
#include "ui/TextFieldView.h"

#include <string>
#include <string_view>

union SDL_Event;

namespace warren {

// A text that the player writes, on one line or several. It writes while it is selected; keys that mean nothing to a
// text go on to whoever else listens. Whoever comes to a single line finds all of it marked, so that what he types
// takes its place; his second click puts the caret between its letters. Its template has a child "line" with "text",
// "selection" and "caret" in it, and a "placeholder", which is seen while there is no text.
class TextField final : public Control {
public:
    Event<const std::string&> onValueChanged; // on real changes only, also when code makes them
    Event<const std::string&> onEndEdit;      // the player has finished
    Event<> onConfirm;                        // and said so, instead of turning to something else
    Event<> onCancel;                         // by Escape, with which the player otherwise leaves the field

    static const Record<TextField>& Settings();

    const std::string& Text() const { return _edited.Text(); }
    void SetText(std::string_view text);

    // From the next frame on.
    void Focus();

    // Whoever was interrupted writes on behind what stands there.
    void GoOn();

    // What the window tells while the field is selected: true for what belongs to the text.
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
    void KeepKeys(bool keeps) const;
    bool HandleKey(const SDL_Event& event);
    bool HandleShortcut(Key key);
    bool CanWrite() const { return IsInteractable() && !_isReadOnly; }
    template<class Edit> void Change(Edit edit);
    void Confirm();
    void EndEdit();
    void Show();

    TextEditBuffer _edited;
    std::string _composed; // by an input method, not yet part of the text
    std::string _initialText;
    int _maxLength = 0;
    bool _isPassword = false;
    bool _isReadOnly = false;
    bool _isEditing = false;       // the player writes and hasn't finished
    bool _isUntouched = false;     // he has just come, and all is marked
    bool _isShortcutsText = false; // what comes next
    bool _isMultiLine = false;
    bool _isReady = false;
    TextFieldView _written;
};

} // namespace warren
