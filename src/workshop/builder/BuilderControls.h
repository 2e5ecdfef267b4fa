#pragma once

#include "builder/tools/PointerGestures.h"
#include "engine/Component.h"
#include "ui/InputListener.h"

#include <optional>

namespace warren {

class BuilderStage;
class InputDevices;

// The part of the screen in which the level is seen. It tells the tool in hand what a mouse and fingers do there.
class BuilderControls final : public Component, public InputListener, public IPointerView {
public:
    // Where a controller points, on the canvas. Without it the mouse does.
    std::optional<Vector2> hand;

    // Before anything else.
    void Watch(BuilderStage& stage, const InputDevices& devices);

    void SetTool(BuilderTool& tool) { _gestures.SetTool(tool); }
    // Nobody will tell how it ends.
    void Cancel() { _gestures.Cancel(); }
    BuilderTool& Tool() const { return *_gestures.Tool(); }

    // Also for what begins elsewhere and is dragged into the level.
    BuilderPointer PointerAt(const PointerEvent& event) const;
    // Who uses his fingers is not interested in where the mouse lies.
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
    Vector2 _viewStart; // of the pan
    bool _isMouseInUse = true;
};

} // namespace warren
