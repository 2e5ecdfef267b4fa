#pragma once

#include "engine/Component.h"
#include "engine/Event.h"
#include "engine/SceneObject.h"
#include "ui/InputListener.h"

#include <string>

namespace warren {

class Picture;
struct Sprite;

// The sprites of a control's states. A control without such sprites is tinted instead.
struct SpriteState {
    const Sprite* normal = nullptr;
    const Sprite* highlighted = nullptr;
    const Sprite* selected = nullptr;
    const Sprite* pressed = nullptr;
    const Sprite* disabled = nullptr;

    friend bool operator==(const SpriteState&, const SpriteState&) = default;
};

// Base class of everything that can be hovered, pressed, selected and disabled, and shows its state. A child named
// "highlight" is visible only while the control is hovered or selected.
class Control : public Component, public InputListener {
public:
    enum class State { Normal, Highlighted, Selected, Pressed, Disabled };

    Event<State> onStateChanged;

    static const Record<Control>& Settings();

    State GetState() const;
    bool IsInteractable() const { return _isInteractable; }
    void SetInteractable(bool isInteractable) { Change(_isInteractable, isInteractable); }
    bool IsSelected() const { return _isSelected; }
    bool IsHovered() const { return _isHovered; }

    // Whether left and right change the value while they are held, instead of moving the selection. True for sliders.
    virtual bool ChangesSideways() const { return false; }
    virtual void ChangeSideways(float /*amount*/) {}
    virtual void EndChangeSideways() {}

    const SpriteState& Sprites() const { return _sprites; }
    void SetSprites(const SpriteState& sprites);

    // The picture that shows the state: on the same object, unless the template names a child as "target". May be null.
    Picture* TargetGraphic() const;

    void OnCreate() override;
    void OnDisable() override;
    void OnPointerEnter(const PointerEvent&) override { Change(_isHovered, true); }
    void OnPointerExit(const PointerEvent&) override { Change(_isHovered, false); }
    void OnPointerDown(const PointerEvent&) override { Change(_isPressed, true); }
    void OnPointerUp(const PointerEvent&) override { Change(_isPressed, false); }
    void OnSelect(bool) override { Change(_isSelected, true); }
    void OnDeselect(bool) override { Change(_isSelected, false); }

private:
    void Change(bool& flag, bool value);
    void ShowState() const;

    std::string _skin; // name of a button skin
    std::string _target;
    SpriteState _sprites;
    Ref<SceneObject> _highlight;
    bool _isInteractable = true;
    bool _isHovered = false;
    bool _isPressed = false;
    bool _isSelected = false;
};

} // namespace warren
