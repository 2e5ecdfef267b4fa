#include "ui/Pointers.h"

#include "core/Ancestors.h"
#include "core/Device.h"
#include "engine/Scene.h"
#include "ui/Canvas.h"
#include "ui/Control.h"
#include "ui/SelectionExtensions.h"

#include <SDL2/SDL.h>
#include <algorithm>
#include <cmath>

namespace warren {

namespace {

constexpr float DragBeginsAt = 6;
constexpr float DragOfFingerBeginsAt = 10;
constexpr float ReachOfDoubleClick = 30;
constexpr float LongestTap = 25; // how far a finger may move during a tap, in canvas units

bool HasListenerFor(const SceneObject& object, InputListener::Gesture gesture) {
    return std::ranges::any_of(object.Components(), [gesture](const auto& component) {
        const InputListener* listener = ComponentCast<InputListener>(*component);
        return listener && component->IsActiveAndEnabled() && listener->Wants(gesture);
    });
}

SceneObject* AtOrAbove(SceneObject* object, InputListener::Gesture gesture) {
    while (object && !HasListenerFor(*object, gesture))
        object = object->Parent();
    return object;
}

// The object that gets a press: the topmost one, or its nearest ancestor that listens to presses. Null if there is
// none.
SceneObject* PressedAt(const std::vector<SceneObject*>& hits) {
    return hits.empty() ? nullptr : AtOrAbove(hits.front(), InputListener::Gesture::Press);
}

// The card, row or bar that contains the touched object.
const SceneObject& PageAround(const SceneObject& touched) {
    return touched.Children().empty() && touched.Parent() ? *touched.Parent() : touched;
}

// Finds the object that a press is meant for. A finger may miss a control by a few units. If the finger touches a page,
// only controls of that page count. Elsewhere the tolerance is smaller, because the touch may be meant for the level
// behind the interface.
SceneObject* FindPressed(const Canvas& canvas, const PointerEvent& event) {
    const std::vector<SceneObject*> hits = canvas.SceneObjectHits(event.position);
    SceneObject* const pressed = PressedAt(hits);
    if (pressed || !event.IsTouch())
        return pressed;
    const SceneObject* const page = hits.empty() ? nullptr : &PageAround(*hits.front());
    const float reach = page ? 9 : 6;
    for (const float missed : {reach / 3, 2 * reach / 3, reach}) {
        for (const Vector2 way : {Vector2{0, missed}, {0, -missed}, {missed, 0}, {-missed, 0}}) {
            SceneObject* const beside = PressedAt(canvas.SceneObjectHits(event.position + way));
            if (beside && beside->GetComponent<Control>() && (!page || Ancestors::Contain(beside, *page)))
                return beside;
        }
    }
    return nullptr;
}

// On devices where keys can't select controls, only text fields are selected: a button would just stay highlighted.
bool IsSelectable(const SceneObject& object) {
    return Device::SelectionEnabled ? object.GetComponent<Control>() != nullptr
                                    : SceneObjectExtensions::IsInputField(&object);
}

// A finger selects a text field on release, not on touch: it may be about to scroll, and a phone would open its
// on-screen keyboard.
bool WaitsForTap(const SceneObject* pressed, const PointerEvent& event) {
    return event.IsTouch() && SceneObjectExtensions::IsInputField(pressed);
}

bool Follows(const SceneObject& object, Vector2 way) {
    return std::ranges::all_of(object.Components(), [way](const auto& component) {
        const InputListener* listener = ComponentCast<InputListener>(*component);
        return !listener || !component->IsActiveAndEnabled() || listener->Follows(way);
    });
}

} // namespace

bool Pointers::Handle(const SDL_Event& event) {
    const Vector2 size = _canvas.Root().Size();
    const auto fromPoints = [&](int x, int y) {
        const float pixelsPerPoint = _canvas.GetScreen().pixelsPerPoint;
        const Vector2 fromTop =
            _canvas.FromPixels({static_cast<float>(x) * pixelsPerPoint, static_cast<float>(y) * pixelsPerPoint});
        return Vector2{fromTop.x, size.y - fromTop.y};
    };
    PointerEvent told;
    switch (event.type) {
    // SDL also sends mouse events for touches. They are ignored, because the finger events contain more.
    case SDL_MOUSEMOTION:
        if (event.motion.which == SDL_TOUCH_MOUSEID)
            return false;
        told.position = fromPoints(event.motion.x, event.motion.y);
        return Move(told);
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP: {
        const auto button = MouseButtonOf(event.button.button);
        if (event.button.which == SDL_TOUCH_MOUSEID || !button)
            return false;
        told.button = *button;
        told.position = fromPoints(event.button.x, event.button.y);
        return event.type == SDL_MOUSEBUTTONDOWN ? Down(told) : Up(told);
    }
    case SDL_MOUSEWHEEL:
        told.position = _mouse;
        told.wheel = {event.wheel.preciseX, event.wheel.preciseY};
        return Wheel(told);
    case SDL_FINGERDOWN:
    case SDL_FINGERMOTION:
    case SDL_FINGERUP:
        told.pointer = std::abs(event.tfinger.fingerId);
        told.position = {event.tfinger.x * size.x, (1 - event.tfinger.y) * size.y};
        if (event.type == SDL_FINGERDOWN)
            return Down(told);
        return event.type == SDL_FINGERUP ? Up(told) : Move(told);
    default:
        return false;
    }
}

SceneObject* Pointers::Find(Vector2 position, InputListener::Gesture gesture) const {
    const std::vector<SceneObject*> hits = _canvas.SceneObjectHits(position);
    return hits.empty() ? nullptr : AtOrAbove(hits.front(), gesture);
}

// The nearest object that the gesture can move in the direction `way`. If there is none, the nearest object that wants
// the gesture at all.
SceneObject* Pointers::FindAlong(Vector2 position, InputListener::Gesture gesture, Vector2 way) const {
    SceneObject* const first = Find(position, gesture);
    for (SceneObject* object = first; object; object = AtOrAbove(object->Parent(), gesture)) {
        if (Follows(*object, way))
            return object;
    }
    return first;
}

void Pointers::Hover(const PointerEvent& event) {
    SceneObject* object = Find(event.position, InputListener::Gesture::Press);
    if (_hovered == object)
        return;
    const Ref<SceneObject> before = std::exchange(_hovered, object);
    TellListeners(before, [&](InputListener& listener) { listener.OnPointerExit(event); });
    TellListeners(_hovered, [&](InputListener& listener) { listener.OnPointerEnter(event); });
}

void Pointers::StopHovering() {
    const Ref<SceneObject> before = std::exchange(_hovered, nullptr);
    TellListeners(before, [](InputListener& listener) { listener.OnPointerExit({}); });
}

// Detects the second click of a double click, and ignores it if another control has appeared at the place of the first.
// A click on a control beside that place counts normally.
void Pointers::Recognise(Press& press, PointerEvent event) const {
    const LastPress& last = _canvas.lastPress;
    const Vector2 way = event.position - last.place.value_or(event.position);
    if (!last.place || std::hypot(way.x, way.y) > ReachOfDoubleClick)
        return;
    event.position = *last.place;
    const SceneObject* there = FindPressed(_canvas, event);
    const double time = _canvas.GetScene().clock.realTime;
    if (last.IsFollowedBy(there, time))
        press.pressed = nullptr;
    press.isRepeated = press.pressed == there && last.IsRepeatedBy(there, time);
}

bool Pointers::Down(PointerEvent event) {
    Hover(event);
    Press press;
    press.pointer = event.pointer;
    press.button = event.button;
    press.start = press.last = event.pressedAt = event.position;
    press.pressed = FindPressed(_canvas, event);
    press.isOnCanvas = press.pressed || !_canvas.SceneObjectHits(event.position).empty();
    Recognise(press, event);
    const bool isOnCanvas = press.isOnCanvas;
    const Ref<SceneObject> pressed = press.pressed;
    _presses.push_back(press);

    if (!WaitsForTap(pressed.Get(), event))
        _canvas.Select(pressed && IsSelectable(*pressed) ? pressed.Get() : nullptr, true);
    TellListeners(pressed, [&](InputListener& listener) { listener.OnPointerDown(event); });
    return isOnCanvas;
}

bool Pointers::Move(PointerEvent event) {
    if (!event.IsTouch())
        _mouse = event.position;
    bool isOnCanvas = false;
    bool isPressed = false;
    // Listeners may add or remove presses, so this loop uses an index.
    for (size_t i = 0; i < _presses.size(); ++i) {
        if (_presses[i].pointer != event.pointer)
            continue;
        isPressed = true;
        isOnCanvas |= _presses[i].isOnCanvas;
        Drag(i, event);
    }
    if (!event.IsTouch() || isPressed)
        Hover(event);
    return isPressed ? isOnCanvas : _hovered || !_canvas.SceneObjectHits(event.position).empty();
}

void Pointers::Drag(size_t index, PointerEvent event) {
    Press& press = _presses[index];
    event.button = press.button;
    event.pressedAt = press.start;
    event.movement = event.position - std::exchange(press.last, event.position);
    if (!press.isDragging) {
        const Vector2 way = event.position - press.start;
        if (!press.isOnCanvas || std::hypot(way.x, way.y) < (event.IsTouch() ? DragOfFingerBeginsAt : DragBeginsAt))
            return;
        press.isDragging = true;
        event.movement = way;
        const Ref<SceneObject> pressed = press.pressed;
        // The mouse drags the control that it pressed, if possible. A finger may have touched a control only to scroll
        // the page.
        const bool isHeld = !event.IsTouch() && pressed && HasListenerFor(*pressed, InputListener::Gesture::Drag);
        press.dragged = isHeld ? pressed.Get() : FindAlong(press.start, InputListener::Gesture::Drag, way);
        const Ref<SceneObject> dragged = press.dragged;
        if (dragged && !(dragged == pressed)) {
            press.pressed = nullptr;
            TellListeners(pressed, [&](InputListener& listener) { listener.OnPointerUp(event); });
        }
        TellListeners(dragged, [&](InputListener& listener) { listener.OnBeginDrag(event); });
        TellListeners(dragged, [&](InputListener& listener) { listener.OnDrag(event); });
        return;
    }
    TellListeners(press.dragged, [&](InputListener& listener) { listener.OnDrag(event); });
}

bool Pointers::Up(PointerEvent event) {
    const auto found = std::ranges::find_if(
        _presses, [&](const Press& press) { return press.pointer == event.pointer && press.button == event.button; });
    if (found == _presses.end())
        return false;
    const Press press = *found;
    _presses.erase(found);
    event.pressedAt = press.start;
    event.isRepeated = press.isRepeated;

    const SceneObject* under = FindPressed(_canvas, event);
    // A long stroke isn't a click: a button may have appeared under a finger that steers the rabbit.
    const Vector2 way = event.position - press.start;
    const bool isStroke = event.IsTouch() && !press.dragged && std::hypot(way.x, way.y) > LongestTap;
    const bool isClick = press.pressed && press.pressed == under && !isStroke;
    if (isClick && WaitsForTap(under, event))
        _canvas.Select(press.pressed.Get(), true);
    if (!press.isDragging)
        _canvas.lastPress.Note(press.pressed.Get(), _canvas.GetScene().clock.realTime, press.start);
    TellListeners(press.pressed, [&](InputListener& listener) { listener.OnPointerUp(event); });
    if (isClick)
        TellListeners(press.pressed, [&](InputListener& listener) { listener.OnPointerClick(event); });
    TellListeners(press.dragged, [&](InputListener& listener) { listener.OnEndDrag(event); });
    if (event.IsTouch()) {
        const Ref<SceneObject> left = std::exchange(_hovered, nullptr);
        TellListeners(left, [&](InputListener& listener) { listener.OnPointerExit(event); });
    }
    return press.isOnCanvas;
}

bool Pointers::Wheel(const PointerEvent& event) {
    SceneObject* object = FindAlong(event.position, InputListener::Gesture::Wheel, event.wheel);
    TellListeners(object, [&](InputListener& listener) { listener.OnWheel(event); });
    return !_canvas.SceneObjectHits(event.position).empty();
}

} // namespace warren
