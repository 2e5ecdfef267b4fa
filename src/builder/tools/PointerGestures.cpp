/*
 * Keeps a role for each pressed finger or mouse button and passes events to the active tool or to
 * the view according to it. A press starts as Click. BeginDrag() makes it a tool drag or a pan,
 * Advance() makes it a long press once it has lasted long enough, and Release() reports how it
 * ended. Fingers that pan share one start point, which is taken anew whenever their number
 * changes. SetTool() must come before the events, since they use the tool without checking for
 * null.
 */
#include "builder/tools/PointerGestures.h"

#include <algorithm>

namespace warren {

void PointerGestures::SetTool(BuilderTool& tool) {
    Cancel();
    _tool = &tool;
}

void PointerGestures::Cancel() {
    if (_tool)
        _tool->Cancel();
    // Panning concerns the view and not the tool, so it goes on. Other presses are ignored until
    // their release, which keeps a new tool from getting the end of a drag that it never saw
    // begin.
    for (Pressed& press : _presses)
        press.role = press.role == Role::Pan ? Role::Pan : Role::Nothing;
}

PointerGestures::Pressed* PointerGestures::Find(const BuilderPointer& pointer) {
    // The button counts too, so two buttons reported under the same id are separate presses, each
    // with its own role.
    const auto found = std::ranges::find_if(_presses, [&](const Pressed& press) {
        return press.pointer.id == pointer.id && press.pointer.button == pointer.button;
    });
    return found == _presses.end() ? nullptr : &*found;
}

BuilderPointer PointerGestures::Located(BuilderPointer pointer) const {
    _view.Locate(pointer);
    return pointer;
}

bool PointerGestures::IsOtherFingerDown(const Pressed& press) const {
    return std::ranges::any_of(_presses, [&](const Pressed& other) {
        return &other != &press && other.pointer.isTouch && press.pointer.isTouch;
    });
}

void PointerGestures::Press(const BuilderPointer& pointer) {
    if (const Pressed* former = Find(pointer)) // the release of the former press was never reported
        _presses.erase(_presses.begin() + (former - _presses.data()));
    _presses.push_back({pointer});
    _tool->Press(Located(pointer));
}

void PointerGestures::BeginDrag(const BuilderPointer& pointer) {
    Pressed* press = Find(pointer);
    if (!press || press->role == Role::Nothing)
        return;
    press->pointer = pointer;
    const BuilderPointer located = Located(pointer);
    const bool isLeft = pointer.button == BuilderPointer::Button::Left;
    // A press that already holds something goes to the tool without being asked about again.
    // Otherwise the tool is asked only for the left button and a single finger. A second finger
    // therefore pans, and so does one finger whose drag the tool declines, while a declined left
    // mouse drag is ignored.
    const bool isForTool =
        press->role == Role::Holding || (isLeft && !IsOtherFingerDown(*press) && _tool->WantsDrag(located));
    if (isForTool) {
        press->role = press->role == Role::Holding ? Role::Holding : Role::Drag;
        _tool->BeginDrag(located);
    } else if (pointer.isTouch || pointer.button == BuilderPointer::Button::Right) {
        BeginPan(*press);
    } else {
        press->role = Role::Nothing;
    }
}

// Lets all fingers pan the view together, even one that was painting. A finger that holds an object isn't affected.
void PointerGestures::BeginPan(Pressed& press) {
    press.role = Role::Pan;
    for (Pressed& other : _presses) {
        if (!press.pointer.isTouch || !other.pointer.isTouch || other.role == Role::Holding)
            continue;
        // The tool must hear of the end now: Release() sends EndDrag() just for Drag and Holding,
        // and this finger is about to become Pan.
        if (other.role == Role::Drag)
            _tool->EndDrag(Located(other.pointer));
        other.role = Role::Pan;
    }
    RememberPan();
}

// Without a new start, the view would jump when a finger joins or leaves. If one finger pans at x
// = 100 and another joins at x = 300, the middle moves from 100 to 200 although neither finger has
// moved.
void PointerGestures::RememberPan() {
    _panStart = MiddleOfPan();
    _view.BeginPan();
}

Vector2 PointerGestures::MiddleOfPan() const {
    Vector2 sum;
    float count = 0;
    for (const Pressed& press : _presses) {
        if (press.role != Role::Pan)
            continue;
        sum = sum + press.pointer.onScreen;
        ++count;
    }
    return count > 0 ? sum * (1 / count) : sum;
}

void PointerGestures::Drag(const BuilderPointer& pointer) {
    Pressed* press = Find(pointer);
    if (!press)
        return;
    press->pointer = pointer;
    if (press->role == Role::Drag || press->role == Role::Holding)
        _tool->Drag(Located(pointer));
    else if (press->role == Role::Pan)
        _view.Pan(MiddleOfPan() - _panStart);
}

void PointerGestures::Release(const BuilderPointer& pointer) {
    const Pressed* found = Find(pointer);
    if (!found)
        return;
    // The role is copied because erasing the press invalidates `found`. Erasing before the calls
    // below also lets RememberPan() count just the fingers that are still down.
    const Role role = found->role;
    _presses.erase(_presses.begin() + (found - _presses.data()));
    if (role == Role::Nothing)
        return;
    const BuilderPointer located = Located(pointer);
    _tool->Release(located);
    if (role == Role::Drag || role == Role::Holding)
        _tool->EndDrag(located);
    else if (role == Role::Click && !located.isOverInterface)
        _tool->Click(located);
    else if (role == Role::Pan)
        RememberPan();
}

void PointerGestures::Hover(const BuilderPointer& pointer, float seconds) {
    const BuilderPointer located = Located(pointer);
    if (_tool->IsCarrying())
        _view.Follow(located, seconds);
    _tool->Hover(located);
}

void PointerGestures::Advance(float seconds) {
    for (size_t i = 0; i < _presses.size(); ++i) {
        AwaitLongPress(_presses[i], seconds);
        Follow(_presses[i], seconds);
    }
}

void PointerGestures::AwaitLongPress(Pressed& press, float seconds) {
    if (press.role != Role::Click)
        return;
    press.seconds += seconds;
    if (press.seconds < DurationForLongPress)
        return;
    // Changing the role first means that a press is tried as a long press once, and that the
    // search below can't find the press itself as its own partner. The partner may have been down
    // for less than the full duration.
    press.role = Role::Rested;
    if (press.pointer.button != BuilderPointer::Button::Left)
        return;
    const auto other = std::ranges::find_if(_presses, [&press](const Pressed& each) {
        return press.pointer.isTouch && each.pointer.isTouch && each.role == Role::Click;
    });
    const bool areTwo = other != _presses.end();
    const BuilderTool::LongPressResult result = areTwo
                                                    ? _tool->LongPress(Located(press.pointer), Located(other->pointer))
                                                    : _tool->LongPress(Located(press.pointer));
    if (result == BuilderTool::LongPressResult::Zooms)
        _view.ToggleZoom();
    if (result != BuilderTool::LongPressResult::Holds)
        return;
    press.role = Role::Holding;
    if (areTwo)
        other->role = Role::Holding;
}

void PointerGestures::Follow(Pressed& press, float seconds) {
    if ((press.role != Role::Drag && press.role != Role::Holding) || !_tool->IsCarrying())
        return;
    _view.Follow(Located(press.pointer), seconds);
    // Scrolling moves the level under a resting pointer, so the pointer is located again and the
    // tool gets its new place even though no drag event arrived.
    _tool->Drag(Located(press.pointer));
}

} // namespace warren
