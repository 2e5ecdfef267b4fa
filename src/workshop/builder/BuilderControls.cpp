/*
 * Turns pointer events on the level's surface into BuilderPointers and hands them to the gestures,
 * which call back through IPointerView to locate a pointer, pan, zoom or scroll at the edge.
 * PointerOf fills in only what the event tells; Locate adds what depends on the view, the
 * interface and the keyboard. Watch has to come first, since the stage and the devices are null
 * until then.
 */
#include "workshop/builder/BuilderControls.h"

#include "core/Device.h"
#include "core/InputExtensions.h"
#include "engine/Scene.h"
#include "engine/input/InputDevices.h"
#include "simulation/LevelEnvironment.h"
#include "ui/Canvas.h"
#include "workshop/builder/BuilderStage.h"

namespace warren {

namespace {

// How far above the finger a held object is shown, in tiles. Larger when zoomed out, because the tiles are smaller.
constexpr float Lift = 0.6f;
constexpr float LiftZoomedOut = 0.9f;

BuilderPointer::Button ButtonOf(MouseButton button) {
    switch (button) {
    case MouseButton::Right:
        return BuilderPointer::Button::Right;
    case MouseButton::Middle:
        return BuilderPointer::Button::Middle;
    default:
        return BuilderPointer::Button::Left;
    }
}

} // namespace

void BuilderControls::Watch(BuilderStage& stage, const InputDevices& devices) {
    _stage = &stage;
    _devices = &devices;
}

// -- Position of the pointer

BuilderPointer BuilderControls::PointerOf(const PointerEvent& event) const {
    const Vector2 size = GetComponent<Element>()->GetCanvas()->Root().Size();
    BuilderPointer pointer;
    pointer.id = static_cast<int>(event.pointer);
    // The origin is the center and half the height is 1: on a canvas of 1600 by 900, the corner
    // (1600, 900) becomes (1.78, 1).
    pointer.onScreen = (event.position - size * 0.5f) * (2 / size.y);
    pointer.button = ButtonOf(event.button);
    pointer.isTouch = event.IsTouch() || Device::IsMobile(); // on mobile devices, a mouse acts as a finger
    return pointer;
}

BuilderPointer BuilderControls::PointerAt(const PointerEvent& event) const {
    BuilderPointer pointer = PointerOf(event);
    Locate(pointer);
    return pointer;
}

void BuilderControls::Locate(BuilderPointer& pointer) const {
    const Canvas& canvas = *GetComponent<Element>()->GetCanvas();
    const Vector2 size = canvas.Root().Size();
    // Turns onScreen back into canvas units, the inverse of PointerOf.
    const std::vector<SceneObject*> hits = canvas.SceneObjectHits((size + pointer.onScreen * size.y) * 0.5f);
    pointer.world = _stage->PlaceInLevel(pointer.onScreen);
    pointer.cell = LevelEnvironment::CoordinateAt(pointer.world);
    // Only a pointer with this surface as its front hit is over the level; no hit counts as
    // interface.
    pointer.isOverInterface = hits.empty() || hits.front() != &Owner();
    if (pointer.isTouch)
        pointer.lift = _stage->Camera().IsZoomedOut() ? LiftZoomedOut : Lift;
    pointer.command = InputExtensions::IsCommandPressed(*_devices);
    pointer.alt = InputExtensions::IsAltPressed(*_devices);
    pointer.shift = InputExtensions::IsShiftPressed(*_devices);
}

// -- The view

void BuilderControls::BeginPan() {
    _viewStart = _stage->Camera().Place();
}

void BuilderControls::Pan(Vector2 way) {
    // The difference of two places is a distance in tiles, free of the view's current position.
    // It's taken from the start of the pan, so `way` is the whole movement so far: 2 tiles to the
    // right from x = 5 puts the view at 3.
    _stage->Camera().PanTo(_viewStart - (_stage->PlaceInLevel(way) - _stage->PlaceInLevel({})));
}

void BuilderControls::ToggleZoom() {
    _stage->Camera().ToggleZoom();
}

void BuilderControls::Follow(const BuilderPointer& pointer, float seconds) {
    // Zero seconds resets the wait at the edge, so the view doesn't scroll while the pointer is
    // over the interface.
    _stage->Camera().FollowHand(pointer.onScreen, pointer.isOverInterface ? 0 : seconds);
}

// -- Input

void BuilderControls::OnPointerDown(const PointerEvent& event) {
    NoteDevice(event);
    _gestures.Press(PointerOf(event));
}

// The drag begins where the pointer was pressed, not where it is now.
void BuilderControls::OnBeginDrag(const PointerEvent& event) {
    PointerEvent start = event;
    start.position = event.pressedAt;
    _gestures.BeginDrag(PointerOf(start));
}

void BuilderControls::OnDrag(const PointerEvent& event) {
    _gestures.Drag(PointerOf(event));
}

void BuilderControls::OnPointerUp(const PointerEvent& event) {
    _gestures.Release(PointerOf(event));
}

void BuilderControls::OnWheel(const PointerEvent& event) {
    // Wheel up zooms in and wheel down zooms out; turning further the same way changes nothing.
    if (event.wheel.y != 0 && _stage->Camera().IsZoomedOut() == (event.wheel.y > 0))
        _stage->Camera().ToggleZoom();
}

void BuilderControls::Update() {
    if (!_gestures.Tool())
        return; // no level is loaded yet
    const float seconds = GetScene().clock.unscaledDelta;
    _gestures.Advance(seconds);

    // Report the mouse position every frame, because the level can move under a resting mouse.
    const Mouse& mouse = _devices->GetMouse();
    // Set again by mouse movement or a controller after a touch has cleared it.
    _isMouseInUse |= hand || mouse.movement != Vector2();
    const bool isSeen = hand || !Device::IsMobile();
    if (!_isMouseInUse || !isSeen || _gestures.IsPressed())
        return;
    PointerEvent event;
    // The controller's position is already in canvas units; the mouse's is in pixels.
    event.position = hand.value_or(GetComponent<Element>()->GetCanvas()->FromPixels(mouse.position));
    _gestures.Hover(PointerOf(event), seconds);
}

} // namespace warren
