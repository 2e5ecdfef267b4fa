#pragma once

#include "engine/Vector.h"
#include "engine/input/InputDevices.h"

#include <cstdint>

namespace warren {

// An event of the mouse or a finger. Positions are in canvas units from the lower left corner.
struct PointerEvent {
    static constexpr int64_t MousePointer = -1;

    int64_t pointer = MousePointer; // or the id of a finger
    MouseButton button = MouseButton::Left;
    Vector2 position;
    Vector2 movement; // since the previous event
    Vector2 pressedAt;
    Vector2 wheel;
    bool isRepeated = false; // second click of a double click

    bool IsTouch() const { return pointer != MousePointer; }
};

// Receives the input events of its object. All listeners on an object get them.
//
// The order of events is: down; begin drag and drags, once the pointer has moved far enough; up; click, if released
// over the same object; end drag. A gesture that an object doesn't want goes to its nearest ancestor that does:
// dragging a button scrolls the list around it, and ends the press without a click.
class InputListener {
public:
    enum class Gesture { Press, Drag, Wheel };

    virtual ~InputListener() = default;
    virtual bool Wants(Gesture gesture) const { return gesture == Gesture::Press; }

    // Whether this object can be dragged or scrolled in the direction `way`. If not, the event goes to the nearest
    // ancestor that can.
    virtual bool Follows(Vector2 /*way*/) const { return true; }

    virtual void OnPointerEnter(const PointerEvent&) {}
    virtual void OnPointerExit(const PointerEvent&) {}
    virtual void OnPointerDown(const PointerEvent&) {}
    virtual void OnPointerUp(const PointerEvent&) {}
    virtual void OnPointerClick(const PointerEvent&) {}
    virtual void OnBeginDrag(const PointerEvent&) {}
    virtual void OnDrag(const PointerEvent&) {}
    virtual void OnEndDrag(const PointerEvent&) {}
    virtual void OnWheel(const PointerEvent&) {}

    // At most one control of the interface is selected. It receives the keys and the buttons of controllers.
    virtual void OnSelect(bool /*isByPointer*/) {}
    virtual void OnDeselect(bool /*isByPointer*/) {}

    // Called when a key or controller button activates the selected control.
    virtual void OnSubmit() {}
};

} // namespace warren
