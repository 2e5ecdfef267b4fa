/*
 * Answers questions about the current input: which modifier keys are down, whether the mouse is in
 * use, and where one or several fingers point. The touch functions use the mouse only while the
 * list of fingers is empty.
 */
#include "core/InputExtensions.h"

namespace warren::InputExtensions {

bool IsCommandPressed(const InputDevices& devices) {
#ifdef __APPLE__
    return devices.Keys().IsDown(Key::LeftCommand) || devices.Keys().IsDown(Key::RightCommand);
#else
    return devices.Keys().IsDown(Key::LeftControl) || devices.Keys().IsDown(Key::RightControl);
#endif
}

bool IsAltPressed(const InputDevices& devices) {
    return devices.Keys().IsDown(Key::LeftAlt) || devices.Keys().IsDown(Key::RightAlt);
}

bool IsShiftPressed(const InputDevices& devices) {
    return devices.Keys().IsDown(Key::LeftShift) || devices.Keys().IsDown(Key::RightShift);
}

// Merely holding a button doesn't count, and buttons other than left and right are ignored.
bool IsMouseActive(const InputDevices& devices) {
    const Mouse& mouse = devices.GetMouse();
    return mouse.buttons.WasPressed(MouseButton::Left) || mouse.buttons.WasPressed(MouseButton::Right) ||
           mouse.movement != Vector2{} || mouse.wheel != Vector2{};
}

bool IsOneFingerTouch(const std::vector<Touch>& fingers, const Mouse& mouse) {
    return fingers.size() == 1 || (fingers.empty() && mouse.buttons.IsDown(MouseButton::Left));
}

bool IsMultiFingerTouch(const std::vector<Touch>& fingers, const Mouse& mouse) {
    return fingers.size() > 1 || (fingers.empty() && mouse.buttons.IsDown(MouseButton::Right));
}

// Doesn't check the buttons: without fingers, this is the mouse position even if nothing is
// pressed.
Vector2 OneFingerPosition(const std::vector<Touch>& fingers, const Mouse& mouse) {
    return fingers.empty() ? mouse.position : fingers.front().position;
}

// Fingers at (100, 40) and (300, 80) give (200, 60); a third finger has no influence. A single
// finger gives its own position.
Vector2 MultiFingerPosition(const std::vector<Touch>& fingers, const Mouse& mouse) {
    return fingers.size() < 2 ? OneFingerPosition(fingers, mouse) : (fingers[0].position + fingers[1].position) * 0.5f;
}

} // namespace warren::InputExtensions
