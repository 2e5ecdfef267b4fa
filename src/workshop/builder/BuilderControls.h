#pragma once

#include "builder/tools/PointerGestures.h"
#include "engine/Component.h"
#include "ui/InputListener.h"

#include <optional>

namespace warren {

class BuilderStage;
class InputDevices;

// The part of the screen that shows the level. Forwards mouse and touch input there to the active tool.
class BuilderControls final : public Component, public InputListener, public IPointerView {
public:
    // Position of the controller's pointer, on the canvas. Empty if no controller is in use.
    std::optional<Vector2> hand;

    // Must be called before all other functions.
    void Watch(BuilderStage& stage, const InputDevices& devices);

    void SetTool(BuilderTool& tool) { _gestures.SetTool(tool); }
    // Call when the window loses the focus, because releases may not be reported then.
    void Cancel() { _gestures.Cancel(); }
    BuilderTool& Tool() const { return *_gestures.Tool(); }

    // Returns where the event is in the level. The drag may have begun elsewhere, e.g. on a card of the toolbox.
    BuilderPointer PointerAt(const PointerEvent& event) const;
    // Records whether the player uses the mouse or touch. The position of the mouse is ignored during touch.
    void NoteDevice(const PointerEvent& event) { _isMouseInUse = !event.IsTouch(); }
    void Locate(BuilderPointer& pointer) const override;
    void Follow(const BuilderPointer& pointer, float seconds) override;

    bool Wants(Gesture) const override { return true; }
    void OnPointerDown(const PointerEvent& event) override;
    void OnPointerUp(const PointerEvent& event) override;
    void OnBeginDrag(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;
    void OnWheel(const PointerEvent& event) override;

    void Update() override;

private:
    void BeginPan() override;
    void Pan(Vector2 way) override;
    void ToggleZoom() override;

    BuilderPointer PointerOf(const PointerEvent& event) const;

    BuilderStage* _stage = nullptr;
    const InputDevices* _devices = nullptr;
    PointerGestures _gestures{*this};
    Vector2 _viewStart; // position of the view when panning began
    bool _isMouseInUse = true;
};

} // namespace warren
