#pragma once

#include "engine/Component.h"
#include "engine/Event.h"
#include "play/TouchInfo.h"

namespace warren {

// Recognizes taps, long presses and drags of two pointers.
class Controls : public Component {
public:
    struct Pointer {
        bool isDown = false;
        Vector2 position; // in screen pixels, y growing upwards
        // Where the pointer went down and up in this frame. A quick swipe may last only one or two frames, and then
        // `position` alone would miss most of it.
        std::optional<Vector2> pressedAt = {};
        std::optional<Vector2> releasedAt = {};
    };

    int pixelsPerUnit = 200;
    int minPixelsForDrag = 5;
    float minTimeForLongPress = 0.5f;

    // Must be set before each frame. With a mouse, these are the left and the right button. On a touch screen, the
    // primary pointer is a single finger, and the secondary pointer is two or more fingers together.
    Pointer primaryPointer;
    Pointer secondaryPointer;

    TouchInfo primaryTouchInfo;
    TouchInfo secondaryTouchInfo;

    Event<Vector2> onPrimaryTap;

    void Update() override;

protected:
    virtual void PrimaryTouchDidBegin(const TouchInfo&) {}
    virtual void PrimaryTap(const TouchInfo& touch) { onPrimaryTap.Raise(touch.CurrentTouchPosition()); }
    virtual void PrimaryLongPressBegin(const TouchInfo&) {}
    virtual void PrimaryLongPressEnd(const TouchInfo&) {}
    virtual void PrimaryDragDidBegin(const TouchInfo&) {}
    virtual void PrimaryDragDidUpdate(const TouchInfo&) {}
    virtual void PrimaryDragDidEnd(const TouchInfo&) {}
    virtual void PrimaryTouchDidEnd(const TouchInfo&) {}

    virtual void SecondaryTouchDidBegin(const TouchInfo&) {}
    virtual bool ShouldSecondaryDragBegin(const TouchInfo&) { return true; }
    virtual void SecondaryDragDidBegin(const TouchInfo&) {}
    virtual void SecondaryDragDidUpdate(const TouchInfo&) {}
    virtual void SecondaryDragDidEnd(const TouchInfo&) {}
    virtual void SecondaryTouchDidEnd(const TouchInfo&) {}

private:
    void UpdateTouch(const Pointer& pointer, TouchInfo& touch);
    void BeginTouch(Vector2 position, TouchInfo& touch);
    void ContinueTouch(Vector2 position, TouchInfo& touch);
    void MoveTouch(Vector2 position, TouchInfo& touch);
    void EndTouch(const TouchInfo& touch);
    bool ShouldDragBegin(const TouchInfo& touch);
    bool IsPrimary(const TouchInfo& touch) const { return &touch == &primaryTouchInfo; }
};

} // namespace warren
