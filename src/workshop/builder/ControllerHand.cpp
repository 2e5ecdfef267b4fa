#include "workshop/builder/ControllerHand.h"

#include "core/InputDeviceChangeListener.h"
#include "engine/Scene.h"
#include "ui/Canvas.h"
#include "ui/SelectionExtensions.h"
#include "ui/keys/KeyListenerLayer.h"
#include "ui/keys/KeyListenerManager.h"
#include "workshop/builder/BuilderControls.h"

#include <SDL2/SDL.h>

#include <algorithm>
#include <cmath>

namespace warren {

namespace {

constexpr float HandSpeed = 900; // canvas units per second, with the stick fully tilted
constexpr float InSight = 16;    // canvas units of the hand that stay visible at the edge of the screen

} // namespace

void ControllerHand::OnCreate() {
    keyListenerLayer = KeyListenerLayer::Base;
}

// Whether the controller moves the pointer. In menus over the builder, it selects controls as usual.
bool ControllerHand::IsInUse() const {
    const InputDeviceChangeListener* devices = InputDeviceChangeListener::Instance();
    return IsListening() && devices && devices->lastDeviceClass == DeviceClass::Controller;
}

void ControllerHand::UpdateActions(ControllerHandActionSet& actions) {
    KeyListener::UpdateActions(actions);
    const InputDevices* devices = KeyListenerManager::Find(GetScene())->Devices();
    const Controller* controller = devices ? devices->ActiveController() : nullptr;
    if (!controller)
        return;
    const Canvas& canvas = *GetComponent<Element>()->GetCanvas();
    const Vector2 stick = controller->leftStick;
    if (stick != Vector2{}) {
        LeaveSelection();
        const Vector2 size = canvas.Root().Size();
        // Move the pointer more slowly if the stick is only slightly tilted, for placing objects precisely.
        const float speed = HandSpeed * std::hypot(stick.x, stick.y);
        _place = _place + stick * (speed * GetScene().clock.unscaledDelta);
        _place = {std::clamp(_place.x, 0.f, size.x - InSight), std::clamp(_place.y, InSight, size.y)};
        Tell(SDL_MOUSEMOTION);
    }
    // If a control is selected, the press is for that control.
    if (_pressed == 0 && !canvas.Selected() && TakePress(actions.press))
        Press(SDL_BUTTON_LEFT);
    else if (_pressed == 0 && TakePress(actions.change))
        Press(SDL_BUTTON_RIGHT);
    else if (_pressed != 0 && !actions.press.IsHeld() && !actions.change.IsHeld())
        LetGo();
}

void ControllerHand::Press(uint8_t button) {
    _pressed = button;
    Tell(SDL_MOUSEMOTION);
    Tell(SDL_MOUSEBUTTONDOWN);
}

void ControllerHand::LetGo() {
    Tell(SDL_MOUSEBUTTONUP);
    _pressed = 0;
    LeaveSelection();
}

// Deselects the current control, as a click with the mouse does.
void ControllerHand::LeaveSelection() const {
    Canvas& canvas = *GetComponent<Element>()->GetCanvas();
    if (canvas.Selected() && !SceneObjectExtensions::IsInputField(canvas.Selected()))
        LoggingSelector::DeselectCurrent(canvas, "ControllerHand.LeaveSelection");
}

void ControllerHand::Tell(uint32_t type) const {
    Canvas& canvas = *GetComponent<Element>()->GetCanvas();
    const float pointsPerUnit = canvas.PixelsPerUnit() / canvas.GetScreen().pixelsPerPoint;
    const int x = static_cast<int>(_place.x * pointsPerUnit);
    const int y = static_cast<int>((canvas.Root().Size().y - _place.y) * pointsPerUnit);
    SDL_Event event;
    SDL_zero(event);
    event.type = type;
    if (type == SDL_MOUSEMOTION) {
        event.motion.x = x;
        event.motion.y = y;
    } else {
        event.button.button = _pressed;
        event.button.x = x;
        event.button.y = y;
    }
    canvas.Handle(event);
}

void ControllerHand::LateUpdate() {
    constexpr Vector2 FromFingertip = {2, -16}; // from the fingertip to the center of the sprite
    Element& element = *GetComponent<Element>();
    const bool isInUse = IsInUse();
    if (_place == Vector2{})
        _place = element.GetCanvas()->Root().Size() * 0.5f;
    if (!isInUse && _pressed != 0)
        LetGo();
    _controls->hand = isInUse ? std::optional(_place) : std::nullopt;
    element.tint.a = isInUse ? 1 : 0;
    const Vector2 corner = _place + FromFingertip - element.Size() * 0.5f;
    Owner().SetLocalPosition({corner.x, corner.y, 0});
}

} // namespace warren
