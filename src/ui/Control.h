#pragma once

#include "engine/Component.h"
#include "engine/Event.h"
#include "ui/InputListener.h"

#include <string>

namespace warren {

// What the player can use: it can be hovered, pressed, selected and switched off. What it looks like then is up to
// whoever listens to `onStateChanged`.
class Control : public Component, public InputListener {
public:
    enum class State { Normal, Highlighted, Pressed, Disabled };

    Event<State> onStateChanged;

    static const Record<Control>& Settings();

    State GetState() const;
    bool IsInteractable() const { return _isInteractable; }
    void SetInteractable(bool isInteractable);
    bool IsSelected() const { return _isSelected; }
    bool IsHovered() const { return _isHovered; }

    // What left and right change instead of leaving it, for as long as they are held: a slider.
    virtual bool ChangesSideways() const { return false; }
    virtual void ChangeSideways(float /*amount*/) {}

    void OnDisable() override;
    void OnPointerEnter(const PointerEvent&) override { Change(_isHovered, true); }
    void OnPointerExit(const PointerEvent&) override { Change(_isHovered, false); }
    void OnPointerDown(const PointerEvent&) override { Change(_isPressed, true); }
    void OnPointerUp(const PointerEvent&) override { Change(_isPressed, false); }
    void OnSelect(bool) override { Change(_isSelected, true); }
    void OnDeselect(bool) override { Change(_isSelected, false); }

private:
    void Change(bool& flag, bool value);

    bool _isInteractable = true;
    bool _isHovered = false;
    bool _isPressed = false;
    bool _isSelected = false;
};

} // namespace warren
