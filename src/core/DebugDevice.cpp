#include "core/DebugDevice.h"

#include <SDL2/SDL.h>
#include <utility>

namespace warren {

namespace {

struct ButtonOf {
    ControllerControl control;
    SDL_GameControllerButton button;
};

constexpr ButtonOf Buttons[] = {
    {ControllerControl::DPadLeft, SDL_CONTROLLER_BUTTON_DPAD_LEFT},
    {ControllerControl::DPadRight, SDL_CONTROLLER_BUTTON_DPAD_RIGHT},
    {ControllerControl::DPadUp, SDL_CONTROLLER_BUTTON_DPAD_UP},
    {ControllerControl::DPadDown, SDL_CONTROLLER_BUTTON_DPAD_DOWN},
    {ControllerControl::LeftBumper, SDL_CONTROLLER_BUTTON_LEFTSHOULDER},
    {ControllerControl::RightBumper, SDL_CONTROLLER_BUTTON_RIGHTSHOULDER},
    {ControllerControl::Action1, SDL_CONTROLLER_BUTTON_A},
    {ControllerControl::Action2, SDL_CONTROLLER_BUTTON_B},
    {ControllerControl::Action3, SDL_CONTROLLER_BUTTON_X},
    {ControllerControl::Action4, SDL_CONTROLLER_BUTTON_Y},
    {ControllerControl::Start, SDL_CONTROLLER_BUTTON_START},
    {ControllerControl::Select, SDL_CONTROLLER_BUTTON_BACK},
};

} // namespace

DebugDevice::DebugDevice()
    : _deviceIndex(SDL_JoystickAttachVirtual(SDL_JOYSTICK_TYPE_GAMECONTROLLER, SDL_CONTROLLER_AXIS_MAX,
                                             SDL_CONTROLLER_BUTTON_MAX, 0)) {
    SDL_SetHint(SDL_HINT_JOYSTICK_ALLOW_BACKGROUND_EVENTS, "1"); // whoever needs it has no window in front
}

DebugDevice::~DebugDevice() {
    SDL_JoystickDetachVirtual(_deviceIndex);
}

void DebugDevice::Update() {
    Apply(std::exchange(_next, {}));
}

void DebugDevice::Reset() {
    _next.reset();
    Apply({});
}

void DebugDevice::Apply(const std::bitset<ControllerControlCount>& pressed) const {
    SDL_Joystick* joystick = SDL_JoystickFromInstanceID(SDL_JoystickGetDeviceInstanceID(_deviceIndex));
    if (!joystick)
        return; // nobody has opened it yet
    const auto isPressed = [&pressed](ControllerControl control) { return pressed[static_cast<size_t>(control)]; };
    for (const auto& [control, button] : Buttons)
        SDL_JoystickSetVirtualButton(joystick, button, isPressed(control));
    const auto axis = [&](ControllerControl less, ControllerControl more) {
        return static_cast<Sint16>((isPressed(more) - isPressed(less)) * SDL_JOYSTICK_AXIS_MAX);
    };
    SDL_JoystickSetVirtualAxis(joystick, SDL_CONTROLLER_AXIS_LEFTX,
                               axis(ControllerControl::LeftStickLeft, ControllerControl::LeftStickRight));
    SDL_JoystickSetVirtualAxis(joystick, SDL_CONTROLLER_AXIS_LEFTY,
                               axis(ControllerControl::LeftStickUp, ControllerControl::LeftStickDown));
    // A trigger that nobody touches stands at the far end of its axis, not in the middle.
    const auto trigger = [&](ControllerControl control) -> Sint16 {
        return isPressed(control) ? SDL_JOYSTICK_AXIS_MAX : SDL_JOYSTICK_AXIS_MIN;
    };
    SDL_JoystickSetVirtualAxis(joystick, SDL_CONTROLLER_AXIS_TRIGGERLEFT, trigger(ControllerControl::LeftTrigger));
    SDL_JoystickSetVirtualAxis(joystick, SDL_CONTROLLER_AXIS_TRIGGERRIGHT, trigger(ControllerControl::RightTrigger));
}

} // namespace warren
