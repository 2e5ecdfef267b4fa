#pragma once

#include "ui/InputListener.h"

#include "engine/SceneObject.h"
#include "engine/Screen.h"

#include <vector>

union SDL_Event;

namespace warren {

class Canvas;

// Calls tell(InputListener&) for each listener of the object that is switched on, unless one of them ends the object.
template<class Tell> void TellListeners(Ref<SceneObject> object, Tell tell) {
    for (size_t i = 0; object && i < object->Components().size(); ++i) {
        Component& component = *object->Components()[i];
        if (!component.IsActiveAndEnabled())
            continue;
        if (InputListener* listener = ComponentCast<InputListener>(component))
            tell(*listener);
    }
}

// Turns what a mouse and fingers do into events of the objects that they touch.
class Pointers {
public:
    explicit Pointers(Canvas& canvas) : _canvas(canvas) {}

    // Whether it concerned something on the canvas; what lies behind must not hear of it then.
    bool Handle(const SDL_Event& event);

    // The mouse is hidden, and lies over nothing until it moves.
    void StopHovering();

private:
    // One button of the mouse, or a finger.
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

    // The topmost object there, or the nearest above it, that wants the gesture.
    SceneObject* Find(Vector2 position, InputListener::Gesture gesture) const;
    SceneObject* FindAlong(Vector2 position, InputListener::Gesture gesture, Vector2 way) const;

    Canvas& _canvas;
    std::vector<Press> _presses;
    Ref<SceneObject> _hovered;
    Vector2 _mouse;
};

} // namespace warren
