#pragma once

#include "engine/Component.h"
#include "engine/Event.h"
#include "ui/InputListener.h"

namespace warren {

class Control;
class Toggle;

// An effect that lasts while a button or another control is pressed, or as long as a toggle is on. What derives from it
// says what happens.
class ButtonToggleListener : public Component, public InputListener {
public:
    // Each does nothing when that is the state already.
    void ApplyOn() { ShiftToggle(true); }
    void ApplyOff() { ShiftToggle(false); }
    void ShiftToggle(bool isOn);
    // Follows the toggle on the same object.
    void ApplyToggle();

    void OnCreate() override;
    void OnStart() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnPointerDown(const PointerEvent&) override;
    void OnPointerUp(const PointerEvent&) override;
    void OnPointerExit(const PointerEvent&) override;
    void OnPointerClick(const PointerEvent&) override { ApplyToggle(); }

protected:
    // Whether a toggle that is on when it appears has the effect.
    virtual bool AppliesOnStart() const { return true; }
    virtual void DoApplyOn() {}
    virtual void DoApplyOff() {}

private:
    Control* _button = nullptr; // or whatever else is pressed
    Toggle* _toggle = nullptr;
    Subscription _subscription;
    bool _isOn = false;
};

} // namespace warren
