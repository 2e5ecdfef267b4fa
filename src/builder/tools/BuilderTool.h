#pragma once

#include "core/Coordinate.h"
#include "engine/Vector.h"

namespace warren {

class BuilderMarks;

// One finger, or the mouse, as a tool sees it: without a canvas, so that a script can hold it.
struct BuilderPointer {
    enum class Button { Left, Right, Middle };

    int id = 0;
    Vector2 onScreen; // from its middle, in halves of its height
    Vector2 world;
    Coordinate cell; // may lie outside the grid
    Button button = Button::Left;
    bool isTouch = false;
    bool isOverInterface = false; // something covers the level there
    float lift = 0;               // tiles from a finger up to what it carries, which would be hidden otherwise

    bool command = false;
    bool alt = false;
    bool shift = false;
};

// A way to use the pointer in the builder. One tool is in hand at a time; panning and zooming work beside it.
//
// A press that moves becomes a drag, and one that stays becomes a click when it ends. Each is told in this order:
// press, begin drag, drag, release, then click or end drag. A press that stays long enough becomes a long press, which
// ends without a click; it may still move.
class BuilderTool {
public:
    enum class Rest { Ignored, Zooms, Holds }; // what comes of a long press

    virtual ~BuilderTool() = default;

    // Whether a drag that begins there is work for the tool. Otherwise a finger moves the view.
    virtual bool WantsDrag(const BuilderPointer&) const { return true; }

    virtual void Press(const BuilderPointer&) {}
    virtual void BeginDrag(const BuilderPointer&) {}
    virtual void Drag(const BuilderPointer&) {}
    virtual void Release(const BuilderPointer&) {}
    virtual void Click(const BuilderPointer&) {}
    virtual void EndDrag(const BuilderPointer&) {}
    virtual void Hover(const BuilderPointer&) {} // the mouse without a button, in each frame
    virtual Rest LongPress(const BuilderPointer&) { return Rest::Ignored; }
    virtual Rest LongPress(const BuilderPointer& /*first*/, const BuilderPointer& /*second*/) { return Rest::Ignored; }

    // While it holds something that may have to go further than one sees: then the view follows at the screen's edge.
    virtual bool IsCarrying() const { return false; }

    // Put down, or the window is left: what is under way leaves no trace.
    virtual void Cancel() {}

    // What is to be seen over the level.
    virtual void Draw(BuilderMarks&) const {}
};

} // namespace warren
