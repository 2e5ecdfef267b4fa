#pragma once

#include "engine/Vector.h"
#include "engine/input/InputDevices.h"

#include <cstdint>

namespace warren {

// What a mouse or a finger does. Places are in canvas units from the lower left corner.
struct PointerEvent {
    static constexpr int64_t MousePointer = -1;

    int64_t pointer = MousePointer; // tells fingers apart
    MouseButton button = MouseButton::Left;
    Vector2 position;
    Vector2 movement; // since the event before
    Vector2 pressedAt;
    Vector2 wheel;
    bool isRepeated = false; // the second half of a double click

    bool IsTouch() const { return pointer != MousePointer; }
};

// A component that hears what happens to its object. All listeners of one object are told.
//
// A press is told as: down; begin drag and drags, once the pointer has moved far enough; then up, click if it was
// released over the same object, and end drag. An object that doesn't want a gesture leaves it to those above it: a
// list drags though its buttons are pressed, which ends their press without a click.
class InputListener {
public:
    enum class Gesture { Press, Drag, Wheel };

    virtual ~InputListener() = default;
    virtual bool Wants(Gesture gesture) const { return gesture == Gesture::Press; }

    // Whether a drag or a turn of the wheel that way moves something here. Otherwise whoever is above and moves that
    // way gets it.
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

    // One control of the interface is selected: keys and buttons of controllers go to it.
    virtual void OnSelect(bool /*isByPointer*/) {}
    virtual void OnDeselect(bool /*isByPointer*/) {}

    // A key asks the selected control to do what it is there for.
    virtual void OnSubmit() {}
};

} // namespace warren
