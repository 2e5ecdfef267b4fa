/*
 * Turns the state of two pointers into callbacks for touches, taps, long presses and drags. On
 * each update, UpdateTouch() compares a pointer with its TouchInfo, which holds the state between
 * frames, and begins, continues or ends the touch. Both pointers share this code, and the address
 * of the TouchInfo decides whether the primary or the secondary callbacks are called. The pointers
 * must therefore be filled in before Update().
 */
#include "play/Controls.h"

#include "core/VectorExtensions.h"
#include "engine/Scene.h"

namespace warren {

void Controls::Update() {
    UpdateTouch(primaryPointer, primaryTouchInfo);
    UpdateTouch(secondaryPointer, secondaryTouchInfo);
}

void Controls::UpdateTouch(const Pointer& pointer, TouchInfo& touch) {
    if (!pointer.isDown) {
        // A last move to the place of release, so that a drag can still begin or grow in the frame
        // in which the pointer goes up.
        if (touch.isActive && pointer.releasedAt)
            MoveTouch(*pointer.releasedAt, touch);
        if (touch.isActive)
            EndTouch(touch);
        // Comes after EndTouch(), because its callbacks still read the positions and flags of the
        // touch.
        touch.Reset();
    } else if (touch.isActive) {
        ContinueTouch(pointer.position, touch);
    } else {
        // Begins where the pointer went down, then moves to where it is now. A swipe from x = 100
        // to x = 130 within one frame thus begins a drag at once.
        BeginTouch(pointer.pressedAt.value_or(pointer.position), touch);
        if (pointer.position != touch.CurrentTouchPosition())
            MoveTouch(pointer.position, touch);
    }
}

void Controls::BeginTouch(Vector2 position, TouchInfo& touch) {
    touch.Reset();
    touch.isActive = true;
    touch.touchFrames = 1;
    touch.touchBeginPosition = position;
    touch.AddPosition(position);
    IsPrimary(touch) ? PrimaryTouchDidBegin(touch) : SecondaryTouchDidBegin(touch);
}

void Controls::ContinueTouch(Vector2 position, TouchInfo& touch) {
    ++touch.touchFrames;
    touch.touchTime += GetScene().clock.delta;
    MoveTouch(position, touch);
    // Checked after the move, so a touch that begins to drag in this frame doesn't become a long
    // press as well.
    if (!touch.IsDragging() && !touch.isLongPress && touch.touchTime >= minTimeForLongPress) {
        touch.isLongPress = true;
        if (IsPrimary(touch))
            PrimaryLongPressBegin(touch);
    }
}

void Controls::MoveTouch(Vector2 position, TouchInfo& touch) {
    // Must be read before AddPosition(), which changes the current position.
    const Vector2 previous = touch.CurrentTouchPosition();
    touch.AddPosition(position);
    if (touch.IsDragging()) {
        const float unitsPerPixel = 1 / static_cast<float>(pixelsPerUnit);
        touch.dragFrameTranslation = (position - previous) * unitsPerPixel;
        // Measured from the start of the touch, so it includes the pixels moved before the drag
        // was recognized. With 200 pixels per unit, 50 pixels give 0.25.
        touch.dragTotalTranslation = (position - *touch.touchBeginPosition) * unitsPerPixel;
        ++touch.dragFrames;
        IsPrimary(touch) ? PrimaryDragDidUpdate(touch) : SecondaryDragDidUpdate(touch);
    } else if (ShouldDragBegin(touch)) {
        touch.dragBeginPosition = position;
        touch.dragFrames = 1;
        IsPrimary(touch) ? PrimaryDragDidBegin(touch) : SecondaryDragDidBegin(touch);
    }
}

void Controls::EndTouch(const TouchInfo& touch) {
    if (!IsPrimary(touch)) {
        if (touch.IsDragging())
            SecondaryDragDidEnd(touch);
        SecondaryTouchDidEnd(touch);
        return;
    }
    // Ends the long press and the drag. A touch can be both, if a long press has turned into a drag.
    if (touch.isLongPress)
        PrimaryLongPressEnd(touch);
    if (touch.IsDragging())
        PrimaryDragDidEnd(touch);
    if (!touch.isLongPress && !touch.IsDragging())
        PrimaryTap(touch);
    PrimaryTouchDidEnd(touch);
}

bool Controls::ShouldDragBegin(const TouchInfo& touch) {
    const float distance = VectorExtensions::DistanceTo(*touch.touchBeginPosition, touch.CurrentTouchPosition());
    return distance >= static_cast<float>(minPixelsForDrag) && (IsPrimary(touch) || ShouldSecondaryDragBegin(touch));
}

} // namespace warren
