#pragma once

#include "builder/tools/BuilderTool.h"
#include "engine/Component.h"
#include "ui/InputListener.h"

#include <cstdint>
#include <vector>

namespace warren {

class BuilderStage;
class InputDevices;

// The part of the screen in which the level is seen. It tells the tool in hand what a mouse and fingers do there, as
// places of the level, and looks after the view beside it: the mouse's right button moves it, and so do two fingers,
// and whatever is no work for the tool.
class BuilderControls final : public Component, public InputListener {
public:
    static constexpr float SecondsToLongPress = 0.5f;

    // Before anything else.
    void Watch(BuilderStage& stage, const InputDevices& devices);

    // The former one is put down. What is pressed now is not for the new one.
    void SetTool(BuilderTool& tool);
    BuilderTool& Tool() const { return *_tool; }

    // Also for what begins elsewhere and is dragged into the level.
    BuilderPointer PointerAt(const PointerEvent& event) const;

    bool Wants(Gesture) const override { return true; }
    void OnPointerDown(const PointerEvent& event) override;
    void OnPointerUp(const PointerEvent& event) override;
    void OnBeginDrag(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;
    void OnWheel(const PointerEvent& event) override;

    void Update() override;

private:
    enum class Role {
        Click,   // unless it moves or lasts
        Holding, // it has lasted, and the tool holds something; other fingers may move the view meanwhile
        Drag,
        Pan,
        Nothing, // until it ends
    };
    struct Press {
        PointerEvent event; // the latest
        Role role = Role::Click;
        float seconds = 0;
    };

    Press* Find(const PointerEvent& event);
    bool IsOtherFingerDown(const Press& press) const;
    void BeginPan(Press& press);
    void RememberPan();
    Vector2 MiddleOfPan() const;
    void AwaitLongPress(Press& press, float seconds);
    void Hover();

    BuilderStage* _stage = nullptr;
    const InputDevices* _devices = nullptr;
    BuilderTool* _tool = nullptr;
    std::vector<Press> _presses;
    Vector2 _panStart; // of the fingers
    Vector2 _viewStart;
    bool _isMouseInUse = true;
};

} // namespace warren
