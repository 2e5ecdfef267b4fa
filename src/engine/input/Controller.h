#pragma once

#include "engine/Vector.h"
#include "engine/input/ButtonStates.h"

#include <cstdint>
#include <string>

namespace warren {

// Buttons and sticks of a controller. The four action buttons are named by position: 1 is the lower one, 2 the right, 3
// the left, 4 the upper. The two buttons in the middle have different names on each family of controllers.
enum class ControllerControl : uint8_t {
    None,
    Action1,
    Action2,
    Action3,
    Action4,
    DPadUp,
    DPadRight,
    DPadDown,
    DPadLeft,
    LeftBumper,
    RightBumper,
    LeftTrigger,
    RightTrigger,
    LeftStickButton,
    RightStickButton,
    LeftStickUp,
    LeftStickRight,
    LeftStickDown,
    LeftStickLeft,
    Start,
    Plus,
    Menu,
    Pause,
    Options,
    Select,
    Minus,
    View,
    Share,
    Back,
};

inline constexpr size_t ControllerControlCount = static_cast<size_t>(ControllerControl::Back) + 1;

enum class DeviceClass : uint8_t { Unknown, Keyboard, Controller };

// How the action buttons are labelled: with letters, with the same letters in swapped positions, or with shapes.
enum class DeviceStyle : uint8_t { Unknown, Letters, SwappedLetters, Shapes };

struct Controller {
    int32_t id = 0;
    std::string name;
    DeviceStyle style = DeviceStyle::Unknown;
    ControllerControl startControl = ControllerControl::Start;
    ControllerControl selectControl = ControllerControl::Select;

    ButtonStates<ControllerControl, ControllerControlCount> buttons;
    Vector2 leftStick; // length from 0 to 1, y grows upwards; (0, 0) at rest
    Vector2 rightStick;

    bool IsInUse() const { return buttons.IsAnyDown() || leftStick != Vector2{} || rightStick != Vector2{}; }
};

} // namespace warren
