#include "ui/Control.h"

#include "engine/Record.h"

namespace warren {

const Record<Control>& Control::Settings() {
    static const Record<Control> Fields = {Component::Settings(), {"isInteractable", &Control::_isInteractable}};
    return Fields;
}

Control::State Control::GetState() const {
    if (!_isInteractable)
        return State::Disabled;
    if (_isPressed && _isHovered)
        return State::Pressed;
    return _isHovered || _isSelected ? State::Highlighted : State::Normal;
}

void Control::Change(bool& flag, bool value) {
    const State before = GetState();
    flag = value;
    if (GetState() != before)
        onStateChanged.Raise(GetState());
}

void Control::SetInteractable(bool isInteractable) {
    Change(_isInteractable, isInteractable);
}

// Whoever comes back was let go meanwhile.
void Control::OnDisable() {
    _isHovered = _isPressed = false;
}

} // namespace warren
