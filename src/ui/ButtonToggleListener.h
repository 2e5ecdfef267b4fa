#pragma once

#include "engine/Component.h"
#include "engine/Event.h"
#include "ui/InputListener.h"

namespace warren {

class Control;
class Toggle;

// Base class of effects that last while a control is pressed, or while a toggle is on. Derived classes implement
// DoApplyOn() and DoApplyOff().
class ButtonToggleListener : public Component, public InputListener {
public:
    // Switch the effect on or off. They do nothing if the effect is already in that state.
    void ApplyOn() { ShiftToggle(true); }
    void ApplyOff() { ShiftToggle(false); }
    void ShiftToggle(bool isOn);
    // Applies the state of the toggle on the same object.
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
    // Whether the effect applies to a toggle that is already on when it appears.
    virtual bool AppliesOnStart() const { return true; }
    virtual void DoApplyOn() {}
    virtual void DoApplyOff() {}

private:
    Control* _button = nullptr; // the button whose press starts the effect; null if a toggle does
    Toggle* _toggle = nullptr;
    Subscription _subscription;
    bool _isOn = false;
};

} // namespace warren
