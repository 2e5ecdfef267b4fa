#pragma once

#include "ui/Control.h"
#include "ui/Spring.h"

#include <vector>

namespace warren {

class ToggleGroup;

// On or off. What is shown then is up to `ToggleSprite` and its like, or to a child named "on", which is there only
// while the toggle is on.
class Toggle final : public Control {
public:
    // On real changes only, also when code makes them.
    Event<bool> onValueChanged;

    static const Record<Toggle>& Settings();

    bool IsOn() const { return _isOn; }
    void SetIsOn(bool isOn);
    void SetIsOnSilently(bool isOn);

    ToggleGroup* Group() const { return _group.Get(); }
    void SetGroup(ToggleGroup* group);

    // As if the player had clicked it.
    void Click();

    void OnCreate() override;
    void OnDestroy() override { SetGroup(nullptr); }
    void OnPointerClick(const PointerEvent& event) override {
        if (event.button == MouseButton::Left && !event.isRepeated) // or a double click would change nothing
            Click();
    }
    void OnSubmit() override { Click(); }

private:
    void Show() const;

    bool _isOn = false;
    Ref<ToggleGroup> _group;
};

// Slides from the left end of its toggle to the right one.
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

// Toggles of which one is on. The one that is left tells first, when the new one is on already.
class ToggleGroup final : public Component {
public:
    bool canSwitchOff = false; // by clicking the one that is on

    static const Record<ToggleGroup>& Settings();

    const std::vector<Toggle*>& Toggles() const { return _toggles; }
    Toggle* Active() const; // null when all are off

private:
    friend class Toggle;
    std::vector<Toggle*> _toggles;
};

} // namespace warren
