#pragma once

#include "ui/Control.h"
#include "ui/Spring.h"

#include <vector>

namespace warren {

class ToggleGroup;

// A control that is on or off. Its state is shown by components such as `ToggleSprite`, or by a child named "on", which
// is active only while the toggle is on.
class Toggle final : public Control {
public:
    // Raised when the toggle is switched, by the player or by code.
    Event<bool> onValueChanged;

    static const Record<Toggle>& Settings();

    bool IsOn() const { return _isOn; }
    void SetIsOn(bool isOn);
    void SetIsOnSilently(bool isOn);

    ToggleGroup* Group() const { return _group.Get(); }
    void SetGroup(ToggleGroup* group);

    // Acts like a click of the player.
    void Click();

    void OnCreate() override;
    void OnDestroy() override { SetGroup(nullptr); }
    void OnPointerClick(const PointerEvent& event) override {
        if (event.button == MouseButton::Left && !event.isRepeated) // ignores the second click of a double click
            Click();
    }
    void OnSubmit() override { Click(); }

private:
    void Show() const;

    bool _isOn = false;
    Ref<ToggleGroup> _group;
};

// The knob of a toggle: slides to the left when it is switched off, and to the right when it is switched on.
class ToggleKnob final : public Component {
public:
    void OnStart() override;
    void Update() override;

private:
    float Target() const;
    void Show() const;

    Toggle* _toggle = nullptr;
    Spring _share{.stiffness = 600, .bounce = 0.3f};
};

// A group of toggles of which one is on. When another toggle is switched on, the previous one is switched off, and
// raises its event first.
class ToggleGroup final : public Component {
public:
    bool canSwitchOff = false; // whether a click on the active toggle switches it off

    static const Record<ToggleGroup>& Settings();

    const std::vector<Toggle*>& Toggles() const { return _toggles; }
    Toggle* Active() const; // null if all are off

private:
    friend class Toggle;
    std::vector<Toggle*> _toggles;
};

} // namespace warren
