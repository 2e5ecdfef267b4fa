/*
 * Turns SDL events into the state of keyboard, mouse, touches and controllers that the game reads
 * once per frame. BeginFrame drops what belonged to the previous frame, then Handle applies the
 * events one by one and passes touch and controller events on to their helpers. _controllers owns
 * the controllers and _active points at one of them, while SDL's own handles are looked up by
 * instance id when needed. _isControllerHeld follows the kind of device used last and decides
 * whether Play may vibrate.
 */
#include "engine/input/InputDevices.h"

#include "engine/Console.h"
#include "engine/input/ShortcutKey.h"

#include <SDL2/SDL.h>

#include <algorithm>
#include <cmath>
#include <optional>

namespace warren {

namespace {

// Scancodes are cast straight to Key, so both enums must use the same numbers. This samples Space
// and the total; the number of a newly added key has to be compared by hand.
static_assert(static_cast<int>(Key::Space) == SDL_SCANCODE_SPACE && KeyCount == SDL_NUM_SCANCODES);

// The modifiers in the event itself decide: with Ctrl or the GUI key held, on either side, the key
// goes through ShortcutKeyOf, otherwise its position counts.
Key MeaningOf(const SDL_Keysym& key) {
    return key.mod & (KMOD_CTRL | KMOD_GUI) ? ShortcutKeyOf(key) : static_cast<Key>(key.scancode);
}

struct Family {
    SDL_GameControllerType type;
    DeviceStyle style;
    ControllerControl start;
    ControllerControl select;
};

// A type that isn't listed keeps the defaults of Controller: an unknown style, with Start and
// Select as the middle buttons.
constexpr Family Families[] = {
    {SDL_CONTROLLER_TYPE_XBOX360, DeviceStyle::Letters, ControllerControl::Start, ControllerControl::Back},
    {SDL_CONTROLLER_TYPE_XBOXONE, DeviceStyle::Letters, ControllerControl::Menu, ControllerControl::View},
    {SDL_CONTROLLER_TYPE_PS3, DeviceStyle::Shapes, ControllerControl::Start, ControllerControl::Select},
    {SDL_CONTROLLER_TYPE_PS4, DeviceStyle::Shapes, ControllerControl::Options, ControllerControl::Share},
    {SDL_CONTROLLER_TYPE_PS5, DeviceStyle::Shapes, ControllerControl::Options, ControllerControl::Share},
    {SDL_CONTROLLER_TYPE_NINTENDO_SWITCH_PRO, DeviceStyle::SwappedLetters, ControllerControl::Plus,
     ControllerControl::Minus},
    {SDL_CONTROLLER_TYPE_NINTENDO_SWITCH_JOYCON_PAIR, DeviceStyle::SwappedLetters, ControllerControl::Plus,
     ControllerControl::Minus},
};

// Indexed by SDL's button number. Start and Select stand for the middle buttons, whose names differ between
// controllers.
constexpr ControllerControl Buttons[] = {
    ControllerControl::Action1,    ControllerControl::Action2,         ControllerControl::Action3,
    ControllerControl::Action4,    ControllerControl::Select,          ControllerControl::None,
    ControllerControl::Start,      ControllerControl::LeftStickButton, ControllerControl::RightStickButton,
    ControllerControl::LeftBumper, ControllerControl::RightBumper,     ControllerControl::DPadUp,
    ControllerControl::DPadDown,   ControllerControl::DPadLeft,        ControllerControl::DPadRight,
};
// Catches a forgotten entry, which would shift the meaning of all buttons after it. It can't
// notice two swapped entries.
static_assert(std::size(Buttons) == SDL_CONTROLLER_BUTTON_DPAD_RIGHT + 1);

// Numbers beyond the table give None. Button 6 is Start in the table, so it becomes Options on a
// PS4 controller and Plus on a Switch Pro controller.
ControllerControl ControlOf(const Controller& controller, int button) {
    if (button < 0 || button >= static_cast<int>(std::size(Buttons)))
        return ControllerControl::None;
    const ControllerControl control = Buttons[button];
    if (control == ControllerControl::Start)
        return controller.startControl;
    return control == ControllerControl::Select ? controller.selectControl : control;
}

// Sticks and triggers count as pressed from this deflection on (0 to 1).
constexpr float PressedAt = 0.5f;

// Smaller stick deflections are ignored, because a stick at rest is never exactly centred.
constexpr float DeadRadius = 0.2f;

// SDL's axes go from -32768 to 32767, so the lowest value would come out slightly below -1 without
// the clamp. Triggers start at 0.
float AxisOf(SDL_GameController* device, SDL_GameControllerAxis axis) {
    return std::clamp(static_cast<float>(SDL_GameControllerGetAxis(device, axis)) / 32767, -1.0f, 1.0f);
}

// SDL's y axis points down, so y is negated here.
Vector2 StickOf(SDL_GameController* device, SDL_GameControllerAxis x, SDL_GameControllerAxis y) {
    const Vector2 stick = {AxisOf(device, x), -AxisOf(device, y)};
    const float length = std::hypot(stick.x, stick.y);
    if (length <= DeadRadius)
        return {};
    // Stretches the range from DeadRadius to 1 over 0 to 1, so that the stick doesn't jump when it
    // leaves the dead zone: a length of 0.6 becomes (0.6 - 0.2) / 0.8 = 0.5. Dividing by the
    // length keeps the direction, and the return above rules out a length of zero. The minimum
    // limits diagonals, which can be longer than 1.
    return stick * ((std::min(length, 1.0f) - DeadRadius) / (1 - DeadRadius) / length);
}

// Reads all axes again instead of just the one in the event, because the dead zone depends on x
// and y together.
void ReadAxes(Controller& controller) {
    SDL_GameController* device = SDL_GameControllerFromInstanceID(controller.id);
    if (!device)
        return;
    controller.leftStick = StickOf(device, SDL_CONTROLLER_AXIS_LEFTX, SDL_CONTROLLER_AXIS_LEFTY);
    controller.rightStick = StickOf(device, SDL_CONTROLLER_AXIS_RIGHTX, SDL_CONTROLLER_AXIS_RIGHTY);

    const Vector2 stick = controller.leftStick;
    auto& buttons = controller.buttons;
    // Compares the stretched stick, so 0.5 here means a raw deflection of 0.6. A full diagonal has
    // about 0.71 on both axes and presses two directions at once. Triggers have no dead zone and
    // switch at half their travel.
    buttons.Set(ControllerControl::LeftStickUp, stick.y >= PressedAt);
    buttons.Set(ControllerControl::LeftStickRight, stick.x >= PressedAt);
    buttons.Set(ControllerControl::LeftStickDown, stick.y <= -PressedAt);
    buttons.Set(ControllerControl::LeftStickLeft, stick.x <= -PressedAt);
    buttons.Set(ControllerControl::LeftTrigger, AxisOf(device, SDL_CONTROLLER_AXIS_TRIGGERLEFT) >= PressedAt);
    buttons.Set(ControllerControl::RightTrigger, AxisOf(device, SDL_CONTROLLER_AXIS_TRIGGERRIGHT) >= PressedAt);
}

// Strengths of the controller's slow, heavy motor and its fast, light one.
struct Rumble {
    uint16_t low;
    uint16_t high;
    uint32_t milliseconds;
};

// The order must match the enum. The two weakest impacts leave the slow motor off.
constexpr Rumble Rumbles[] = {
    {0, 0x3000, 30}, {0, 0x5000, 60}, {0x5000, 0x7000, 90}, {0xb000, 0x9000, 140}}; // indexed by Impact

} // namespace

std::optional<MouseButton> MouseButtonOf(int button) {
    switch (button) {
    case SDL_BUTTON_LEFT:
        return MouseButton::Left;
    case SDL_BUTTON_MIDDLE:
        return MouseButton::Middle;
    case SDL_BUTTON_RIGHT:
        return MouseButton::Right;
    default:
        return std::nullopt;
    }
}

InputDevices::InputDevices() {
    // Identifies buttons by position instead of by label.
    SDL_SetHint(SDL_HINT_GAMECONTROLLER_USE_BUTTON_LABELS, "0");
    // A failure is just logged, since keyboard, mouse and touch don't depend on this subsystem.
    if (SDL_InitSubSystem(SDL_INIT_GAMECONTROLLER) != 0)
        Console::Write(Console::Severity::Warning, std::string("controllers can't be used: ") + SDL_GetError());
}

// The controllers must be closed before the subsystem quits, while their ids can still be looked
// up.
InputDevices::~InputDevices() {
    for (const auto& controller : _controllers)
        SDL_GameControllerClose(SDL_GameControllerFromInstanceID(controller->id));
    SDL_QuitSubSystem(SDL_INIT_GAMECONTROLLER);
}

// Keys that are held, the mouse position, the sticks and fingers still on the screen carry over,
// because SDL reports changes and not states.
void InputDevices::BeginFrame() {
    _keys.BeginFrame();
    _pressedKeys.clear();
    _mouse.buttons.BeginFrame();
    _mouse.movement = _mouse.wheel = {};
    // Removes taps that began and ended in the last frame. HandleTouch had kept them so that they
    // could be seen once.
    std::erase_if(_touches, [](const Touch& touch) { return !touch.isDown; });
    _liftedTouches.clear();
    for (Touch& touch : _touches)
        touch.hasBegun = false;
    for (const auto& controller : _controllers)
        controller->buttons.BeginFrame();
}

void InputDevices::Handle(const SDL_Event& event) {
    switch (event.type) {
    case SDL_KEYDOWN:
        _isControllerHeld = false;
        _keys.Set(MeaningOf(event.key.keysym), true);
        // Auto-repeat must not look like typing the key again. Set needs no such check, as it
        // records a press only when the key was up.
        if (!event.key.repeat)
            _pressedKeys.push_back(MeaningOf(event.key.keysym));
        break;
    case SDL_KEYUP: // releases the key and its shortcut, because the player may have released Ctrl first
        _isControllerHeld = false;
        _keys.Set(static_cast<Key>(event.key.keysym.scancode), false);
        _keys.Set(ShortcutKeyOf(event.key.keysym), false);
        break;
    case SDL_MOUSEMOTION:
        if (event.motion.which == SDL_TOUCH_MOUSEID) // ignores mouse events that SDL generates from a touch
            break;
        _mouse.position = PixelsFromPoints(event.motion.x, event.motion.y);
        // Adds up, because several motion events can arrive in one frame: steps of 3 and 4 points
        // at 2 pixels per point make 14 pixels.
        _mouse.movement =
            _mouse.movement + Vector2{static_cast<float>(event.motion.xrel), -static_cast<float>(event.motion.yrel)} *
                                  screen.pixelsPerPoint;
        break;
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
        // Comes before the touch check, so a tap that SDL also reports as a click ends the
        // controller's turn too. Mouse movement and the wheel don't.
        _isControllerHeld = false;
        if (event.button.which == SDL_TOUCH_MOUSEID)
            break;
        _mouse.position = PixelsFromPoints(event.button.x, event.button.y);
        if (event.type == SDL_MOUSEBUTTONDOWN)
            _mouse.pressedAt = _mouse.position;
        if (const auto button = MouseButtonOf(event.button.button))
            _mouse.buttons.Set(*button, event.type == SDL_MOUSEBUTTONDOWN);
        break;
    case SDL_MOUSEWHEEL:
        _mouse.wheel = _mouse.wheel + Vector2{event.wheel.preciseX, event.wheel.preciseY};
        break;
    case SDL_FINGERDOWN:
    case SDL_FINGERMOTION:
    case SDL_FINGERUP:
        HandleTouch(event);
        break;
    default:
        HandleController(event);
        break;
    }
}

// SDL counts points from the top, the game pixels from the bottom. With a height of 1440 pixels
// and 2 pixels per point, y = 100 becomes 1440 - 200 = 1240.
Vector2 InputDevices::PixelsFromPoints(int x, int y) const {
    return {static_cast<float>(x) * screen.pixelsPerPoint,
            static_cast<float>(screen.height) - static_cast<float>(y) * screen.pixelsPerPoint};
}

void InputDevices::HandleTouch(const SDL_Event& event) {
    const SDL_TouchFingerEvent& finger = event.tfinger;
    // SDL gives finger positions as fractions of the window, so pixelsPerPoint isn't needed.
    const Vector2 position = {finger.x * static_cast<float>(screen.width),
                              (1 - finger.y) * static_cast<float>(screen.height)};
    // Skips taps that were already lifted in this frame, so a new touch with the same id gets its
    // own entry.
    const auto touch =
        std::ranges::find_if(_touches, [&](const Touch& each) { return each.id == finger.fingerId && each.isDown; });
    if (event.type == SDL_FINGERDOWN && touch == _touches.end()) {
        _touches.push_back({.id = finger.fingerId, .position = position, .begin = position});
    } else if (touch != _touches.end()) {
        touch->position = position;
        // A tap within one frame stays in _touches with isDown false until the next BeginFrame.
        // Longer touches move to _liftedTouches instead.
        if (event.type == SDL_FINGERUP && touch->hasBegun) {
            touch->isDown = false;
        } else if (event.type == SDL_FINGERUP) {
            _liftedTouches.push_back(*touch);
            _touches.erase(touch);
        }
    }
}

void InputDevices::HandleController(const SDL_Event& event) {
    switch (event.type) {
    case SDL_CONTROLLERDEVICEADDED:
        // For this event, `which` is a device index; in the other controller events it is the
        // instance id.
        Attach(event.cdevice.which);
        break;
    case SDL_CONTROLLERDEVICEREMOVED:
        Detach(event.cdevice.which);
        break;
    case SDL_CONTROLLERBUTTONDOWN:
    case SDL_CONTROLLERBUTTONUP:
        if (Controller* controller = Find(event.cbutton.which)) {
            const ControllerControl control = ControlOf(*controller, event.cbutton.button);
            if (control != ControllerControl::None)
                controller->buttons.Set(control, event.type == SDL_CONTROLLERBUTTONDOWN);
            Activate(*controller);
        }
        break;
    case SDL_CONTROLLERAXISMOTION:
        if (Controller* controller = Find(event.caxis.which)) {
            ReadAxes(*controller);
            // Stick noise inside the dead zone must not make this controller the active one.
            if (controller->IsInUse())
                Activate(*controller);
        }
        break;
    default:
        break;
    }
}

void InputDevices::Attach(int deviceIndex) {
    SDL_GameController* device = SDL_GameControllerOpen(deviceIndex);
    if (!device)
        return;
    const int32_t id = SDL_JoystickInstanceID(SDL_GameControllerGetJoystick(device));
    if (Find(id)) { // already open; closes it once, because SDL counts how often a device is opened
        SDL_GameControllerClose(device);
        return;
    }
    // Each controller is allocated separately, so _active stays valid when the vector grows.
    Controller& controller = *_controllers.emplace_back(std::make_unique<Controller>());
    controller.id = id;
    if (const char* name = SDL_GameControllerName(device))
        controller.name = name;
    const SDL_GameControllerType type = SDL_GameControllerGetType(device);
    if (const auto* family = std::ranges::find(Families, type, &Family::type); family != std::end(Families)) {
        controller.style = family->style;
        controller.startControl = family->start;
        controller.selectControl = family->select;
    }
    // Handlers see the controller fully set up, but if it is the first one, ActiveController() is
    // still null for them. Becoming active here doesn't raise onActiveControllerChanged.
    onControllerAttached.Raise(controller);
    if (!_active)
        _active = &controller;
}

void InputDevices::Detach(int32_t id) {
    const auto found = std::ranges::find(_controllers, id, &Controller::id);
    if (found == _controllers.end())
        return;
    // Takes ownership out of the list, so that the controller outlives its removal and can still
    // be passed to the handlers below.
    const std::unique_ptr<Controller> controller = std::move(*found);
    _controllers.erase(found);
    // Falls back to the controller that was attached earliest, without raising
    // onActiveControllerChanged.
    if (_active == controller.get())
        _active = _controllers.empty() ? nullptr : _controllers.front().get();
    SDL_GameControllerClose(SDL_GameControllerFromInstanceID(id));
    onControllerDetached.Raise(*controller);
}

Controller* InputDevices::Find(int32_t id) {
    const auto found = std::ranges::find(_controllers, id, &Controller::id);
    return found == _controllers.end() ? nullptr : found->get();
}

void InputDevices::Play(Impact impact) const {
    if (!vibrationEnabled || !_active || !_isControllerHeld)
        return;
    const Rumble& rumble = Rumbles[static_cast<size_t>(impact)];
    // SDL cancels a rumble that is still running, so a new impact replaces the last one.
    SDL_GameControllerRumble(SDL_GameControllerFromInstanceID(_active->id), rumble.low, rumble.high,
                             rumble.milliseconds);
}

void InputDevices::Activate(Controller& controller) {
    _isControllerHeld = true;
    if (_active == &controller)
        return;
    // Set before the event is raised, so that handlers already get the new controller from
    // ActiveController().
    _active = &controller;
    onActiveControllerChanged.Raise(controller);
}

} // namespace warren
