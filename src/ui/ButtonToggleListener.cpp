#include "ui/ButtonToggleListener.h"

#include "ui/Toggle.h"

namespace warren {

void ButtonToggleListener::OnCreate() {
    _toggle = GetComponent<Toggle>();
    _button = _toggle ? nullptr : GetComponent<Control>();
}

void ButtonToggleListener::OnStart() {
    if (!_toggle)
        return;
    _subscription = _toggle->onValueChanged.Add([this](bool isOn) { ShiftToggle(isOn); });
    // Reads the toggle's state again, because it may have been switched after OnCreate().
    if (AppliesOnStart())
        ApplyToggle();
    else
        _isOn = _toggle->IsOn();
}

void ButtonToggleListener::OnEnable() {
    if (AppliesOnStart())
        ApplyToggle();
    else
        _isOn = _toggle && _toggle->IsOn();
}

// Ends the effect while the object is inactive. OnEnable() applies it again if the toggle is on.
void ButtonToggleListener::OnDisable() {
    if (AppliesOnStart())
        ShiftToggle(false);
    _isOn = false;
}

void ButtonToggleListener::ShiftToggle(bool isOn) {
    if (isOn == _isOn)
        return;
    _isOn = isOn;
    if (isOn)
        DoApplyOn();
    else
        DoApplyOff();
}

void ButtonToggleListener::ApplyToggle() {
    if (_toggle)
        ShiftToggle(_toggle->IsOn());
}

void ButtonToggleListener::OnPointerDown(const PointerEvent&) {
    if ((_button && _button->IsInteractable()) || (_toggle && _toggle->IsInteractable()))
        ShiftToggle(true);
}

void ButtonToggleListener::OnPointerUp(const PointerEvent&) {
    if (_button)
        ShiftToggle(false);
}

void ButtonToggleListener::OnPointerExit(const PointerEvent&) {
    if (_button)
        ShiftToggle(false);
    ApplyToggle();
}

} // namespace warren
