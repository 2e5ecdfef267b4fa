#pragma once

#include "builder/tools/BuilderTool.h"

#include <vector>

namespace warren {

// The part of the screen in which the level is seen.
class IPointerView {
public:
    virtual ~IPointerView() = default;

    // Where a pointer is in the level now, what covers it there, and which keys are held. The view may have moved under
    // a pointer that lies still.
    virtual void Locate(BuilderPointer& pointer) const = 0;

    virtual void BeginPan() = 0;
    virtual void Pan(Vector2 way) = 0; // on the screen, since it began
    virtual void ToggleZoom() = 0;
    // Something is carried there. At the edge the view goes along.
    virtual void Follow(const BuilderPointer& pointer, float seconds) = 0;
};

// Makes gestures of what a mouse and fingers do, and tells them to the tool in hand. The view is moved beside it: by
// the mouse's right button, by two fingers, and by one finger where it is no work for the tool.
//
// Each pointer is a finger or a mouse because its event says so, whatever the machine: both may be in use at once.
class PointerGestures {
public:
    static constexpr float DurationForLongPress = 0.5f;

    explicit PointerGestures(IPointerView& view) : _view(view) {}

    // The former one is put down. What is pressed now is not for the new one.
    void SetTool(BuilderTool& tool);
    BuilderTool* Tool() const { return _tool; }

    // Of each pointer: its id, button and place on the screen. A drag begins where it was pressed.
    void Press(const BuilderPointer& pointer);
    void BeginDrag(const BuilderPointer& pointer);
    void Drag(const BuilderPointer& pointer);
    void Release(const BuilderPointer& pointer);
    void Hover(const BuilderPointer& pointer, float seconds); // once a frame, while nothing is pressed

    void Advance(float seconds); // once a frame

    // The window is left, and nobody will tell how it ends.
    void Cancel();

    bool IsPressed() const { return !_presses.empty(); }

private:
    enum class Role {
        Click,   // unless it moves or lasts
        Rested,  // it has lasted, and nothing is held: it may still move
        Holding, // it has lasted, and the tool holds something; other fingers may move the view meanwhile
        Drag,
        Pan,
        Nothing, // until it ends
    };
    struct Pressed {
        BuilderPointer pointer; // as it was last
        Role role = Role::Click;
        float seconds = 0;
    };

    Pressed* Find(const BuilderPointer& pointer);
    BuilderPointer Located(BuilderPointer pointer) const;
    bool IsOtherFingerDown(const Pressed& press) const;
    void BeginPan(Pressed& press);
    void RememberPan();
    Vector2 MiddleOfPan() const;
    void AwaitLongPress(Pressed& press, float seconds);
    void Follow(Pressed& press, float seconds);

    IPointerView& _view;
    BuilderTool* _tool = nullptr;
    std::vector<Pressed> _presses;
    Vector2 _panStart; // of the fingers
};

} // namespace warren
