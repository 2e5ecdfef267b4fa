#pragma once

#include "core/Coordinate.h"
#include "engine/Vector.h"

namespace warren {

class BuilderMarks;

// A finger or the mouse, as tools see it. Independent of the canvas, so that tests can simulate it.
struct BuilderPointer {
    enum class Button { Left, Right, Middle };

    int id = 0;
    Vector2 onScreen; // relative to the center of the screen; 1 is half the screen's height
    Vector2 world;
    Coordinate cell; // may lie outside the grid
    Button button = Button::Left;
    bool isTouch = false;
    bool isOverInterface = false; // the pointer is over the interface, not the level
    float lift = 0; // tiles between a finger and the object above it, which the finger would hide otherwise

    bool command = false;
    bool alt = false;
    bool shift = false;
};

// A way to use the pointer in the builder, such as moving or erasing objects. Only one tool is active;
// panning and zooming always work.
//
// A press that moves becomes a drag; one that doesn't is a click when it ends. The order of the calls is:
// press, begin drag, drag, release, then click or end drag. A press that lasts becomes a long press: it
// doesn't end in a click, but can still become a drag.
class BuilderTool {
public:
    // What a long press does: nothing, zoom the view, or hold an object that can then be dragged.
    enum class LongPressResult { Ignored, Zooms, Holds };

    virtual ~BuilderTool() = default;

    // Whether the tool handles a drag that begins at this pointer. If not, one finger pans the view.
    virtual bool WantsDrag(const BuilderPointer&) const { return true; }

    virtual void Press(const BuilderPointer&) {}
    virtual void BeginDrag(const BuilderPointer&) {}
    virtual void Drag(const BuilderPointer&) {}
    virtual void Release(const BuilderPointer&) {}
    virtual void Click(const BuilderPointer&) {}
    virtual void EndDrag(const BuilderPointer&) {}
    virtual void Hover(const BuilderPointer&) {} // called each frame while no mouse button is pressed
    virtual LongPressResult LongPress(const BuilderPointer&) { return LongPressResult::Ignored; }
    virtual LongPressResult LongPress(const BuilderPointer& /*first*/, const BuilderPointer& /*second*/) {
        return LongPressResult::Ignored;
    }

    // Whether the player drags something that may have to go beyond the visible part of the level: the view then
    // scrolls at the edge of the screen.
    virtual bool IsCarrying() const { return false; }

    // Reverts an unfinished action, when the player changes tools or leaves the window.
    virtual void Cancel() {}

    // Adds what the tool shows over the level.
    virtual void Draw(BuilderMarks&) const {}
};

} // namespace warren
