#pragma once

#include "ui/InputListener.h"

#include "engine/SceneObject.h"
#include "engine/Screen.h"

#include <vector>

union SDL_Event;

namespace warren {

class Canvas;

// Calls tell(InputListener&) for each enabled listener on the object. Stops if one of them destroys the object.
template<class Tell> void TellListeners(Ref<SceneObject> object, Tell tell) {
    for (size_t i = 0; object && i < object->Components().size(); ++i) {
        Component& component = *object->Components()[i];
        if (!component.IsActiveAndEnabled())
            continue;
        if (InputListener* listener = ComponentCast<InputListener>(component))
            tell(*listener);
    }
}

// Converts mouse and touch input to events for the objects under the pointer.
class Pointers {
public:
    explicit Pointers(Canvas& canvas) : _canvas(canvas) {}

    // Returns whether the event was meant for the canvas. If so, nothing behind it may handle the event.
    bool Handle(const SDL_Event& event);

    // Call this when the mouse is hidden: nothing is hovered until it moves again.
    void StopHovering();

private:
    // A pressed mouse button, or a finger.
    struct Press {
        int64_t pointer = 0;
        MouseButton button = MouseButton::Left;
        Vector2 start;
        Vector2 last;
        Ref<SceneObject> pressed;
        Ref<SceneObject> dragged;
        bool isDragging = false;
        bool isOnCanvas = false;
        bool isRepeated = false;
    };

    bool Down(PointerEvent event);
    bool Move(PointerEvent event);
    bool Up(PointerEvent event);
    bool Wheel(const PointerEvent& event);
    void Hover(const PointerEvent& event);
    void Drag(size_t press, PointerEvent event);
    void Recognise(Press& press, PointerEvent event) const;

    // The topmost object at `position` that wants the gesture, or its nearest ancestor that does.
    SceneObject* Find(Vector2 position, InputListener::Gesture gesture) const;
    // Like Find(), but the object must also be able to move in the direction `way`.
    SceneObject* FindAlong(Vector2 position, InputListener::Gesture gesture, Vector2 way) const;

    Canvas& _canvas;
    std::vector<Press> _presses;
    Ref<SceneObject> _hovered;
    Vector2 _mouse;
};

} // namespace warren
