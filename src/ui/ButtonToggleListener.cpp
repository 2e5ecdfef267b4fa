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
    // It may have been switched between the creation and now.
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

// Undone while nobody sees it; what is on when it appears again has the effect again.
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
