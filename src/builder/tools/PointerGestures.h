#pragma once

#include "builder/tools/BuilderTool.h"

#include <vector>

namespace warren {

// The part of the screen that shows the level.
class IPointerView {
public:
    virtual ~IPointerView() = default;

    // Fills in where the pointer is in the level, whether the interface covers it, and the pressed modifier keys.
    // Called for each event, since the view can move under a resting pointer.
    virtual void Locate(BuilderPointer& pointer) const = 0;

    virtual void BeginPan() = 0;
    virtual void Pan(Vector2 way) = 0; // `way` is the distance on the screen since BeginPan()
    virtual void ToggleZoom() = 0;
    // Called while the player drags something: scrolls the view if the pointer is near the edge.
    virtual void Follow(const BuilderPointer& pointer, float seconds) = 0;
};

// Turns mouse and touch events into clicks, drags and long presses for the active tool. The right mouse button and two
// fingers pan the view; so does one finger, if the tool doesn't want the drag.
//
// Mouse and touch can be used at the same time: each event says which it is.
class PointerGestures {
public:
    static constexpr float DurationForLongPress = 0.5f;

    explicit PointerGestures(IPointerView& view) : _view(view) {}

    // Replaces the current tool and cancels its action. The new tool ignores pointers that are already pressed.
    void SetTool(BuilderTool& tool);
    BuilderTool* Tool() const { return _tool; }

    // In the following calls, `pointer` has only its id, button and position on the screen. BeginDrag() gets the
    // position where the button or finger was pressed.
    void Press(const BuilderPointer& pointer);
    void BeginDrag(const BuilderPointer& pointer);
    void Drag(const BuilderPointer& pointer);
    void Release(const BuilderPointer& pointer);
    void Hover(const BuilderPointer& pointer, float seconds); // call once a frame while nothing is pressed

    void Advance(float seconds); // call once a frame

    // Call when the window loses the focus, because releases may not be reported then.
    void Cancel();

    bool IsPressed() const { return !_presses.empty(); }

private:
    enum class Role {
        Click,   // a press that becomes a drag if it moves, and a long press if it lasts
        Rested,  // a long press that holds nothing; it can still become a drag
        Holding, // a long press that holds something; other fingers can pan the view
        Drag,
        Pan,
        Nothing, // a press that is ignored until its release
    };
    struct Pressed {
        BuilderPointer pointer; // the pointer as last reported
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
    Vector2 _panStart; // center of the fingers when panning began
};

} // namespace warren
