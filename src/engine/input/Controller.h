#pragma once

#include "engine/Vector.h"
#include "engine/input/ButtonStates.h"

#include <cstdint>
#include <string>

namespace warren {

// What lies under the thumbs and fingers. The four actions are named by place: 1 below, 2 to the right, 3 to the left,
// 4 above. Each family of controllers has its own name for the two buttons in the middle.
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

// What is printed on the buttons: letters, the same letters in other places, or shapes.
enum class DeviceStyle : uint8_t { Unknown, Letters, SwappedLetters, Shapes };

struct Controller {
    int32_t id = 0;
    std::string name;
    DeviceStyle style = DeviceStyle::Unknown;
    ControllerControl startControl = ControllerControl::Start;
    ControllerControl selectControl = ControllerControl::Select;

    ButtonStates<ControllerControl, ControllerControlCount> buttons;
    Vector2 leftStick; // up to 1 long, y growing upwards; zero when at rest
    Vector2 rightStick;

    bool IsInUse() const { return buttons.IsAnyDown() || leftStick != Vector2{} || rightStick != Vector2{}; }
};

} // namespace warren
