/*
 * Feeds scripted input to the game through a virtual SDL joystick, attached by the constructor and
 * detached by the destructor. Input collects in a map until Update() hands it to Apply(), which
 * writes it to the joystick. Since the map is emptied on the way, a control stays down only while
 * it is set again before each Update().
 */
#include "core/DebugDevice.h"

#include <SDL2/SDL.h>
#include <algorithm>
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

DebugDevice::DebugDevice() {
    SDL_VirtualJoystickDesc description = {};
    description.version = SDL_VIRTUAL_JOYSTICK_DESC_VERSION;
    description.type = SDL_JOYSTICK_TYPE_GAMECONTROLLER;
    // Apply() uses SDL's controller constants directly as axis and button numbers, so the joystick
    // needs a slot for each of them.
    description.naxes = SDL_CONTROLLER_AXIS_MAX;
    description.nbuttons = SDL_CONTROLLER_BUTTON_MAX;
    description.name = "Debug Controller";
    _deviceIndex = SDL_JoystickAttachVirtualEx(&description);
    SDL_SetHint(SDL_HINT_JOYSTICK_ALLOW_BACKGROUND_EVENTS, "1"); // tools and tests often have no focused window
}

DebugDevice::~DebugDevice() {
    SDL_JoystickDetachVirtual(_deviceIndex);
}

void DebugDevice::Update() {
    Apply(std::exchange(_currentInput, {}));
}

void DebugDevice::Reset() {
    // Without this, input set earlier would still be pressed by the next Update().
    _currentInput.clear();
    Apply({});
}

void DebugDevice::Apply(const Input& input) const {
    // SDL finds only opened joysticks by their instance ID. Until then input is lost, because
    // Update() has already emptied the map.
    SDL_Joystick* joystick = SDL_JoystickFromInstanceID(SDL_JoystickGetDeviceInstanceID(_deviceIndex));
    if (!joystick)
        return; // the game hasn't opened this device yet
    // Writes released buttons too, otherwise one from the last frame would stay down. A button
    // only needs an entry in the map, whatever its value.
    for (const auto& [control, button] : Buttons)
        SDL_JoystickSetVirtualButton(joystick, button, input.contains(control));
    const auto valueOf = [&input](ControllerControl control) {
        const auto found = input.find(control);
        return found == input.end() ? 0 : std::clamp(found->second, 0.f, 1.f);
    };
    const auto axis = [&](ControllerControl less, ControllerControl more) {
        // Opposite directions cancel out: right at 1 and left at 0.25 give 0.75 * 32767, cut to
        // 24575.
        return static_cast<Sint16>((valueOf(more) - valueOf(less)) * SDL_JOYSTICK_AXIS_MAX);
    };
    SDL_JoystickSetVirtualAxis(joystick, SDL_CONTROLLER_AXIS_LEFTX,
                               axis(ControllerControl::LeftStickLeft, ControllerControl::LeftStickRight));
    // SDL's vertical axis grows downwards, so down is the positive side.
    SDL_JoystickSetVirtualAxis(joystick, SDL_CONTROLLER_AXIS_LEFTY,
                               axis(ControllerControl::LeftStickUp, ControllerControl::LeftStickDown));
    // The axis of a trigger at rest is at its minimum, not at 0.
    const auto trigger = [&](ControllerControl control) {
        // Gives -32768 at rest, 0 when half pressed and 32767 when fully pressed.
        return static_cast<Sint16>(SDL_JOYSTICK_AXIS_MIN +
                                   valueOf(control) * (SDL_JOYSTICK_AXIS_MAX - SDL_JOYSTICK_AXIS_MIN));
    };
    SDL_JoystickSetVirtualAxis(joystick, SDL_CONTROLLER_AXIS_TRIGGERLEFT, trigger(ControllerControl::LeftTrigger));
    SDL_JoystickSetVirtualAxis(joystick, SDL_CONTROLLER_AXIS_TRIGGERRIGHT, trigger(ControllerControl::RightTrigger));
}

} // namespace warren
