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

bool IsMouseActive(const InputDevices& devices) {
    const Mouse& mouse = devices.GetMouse();
    return mouse.buttons.WasPressed(MouseButton::Left) || mouse.buttons.WasPressed(MouseButton::Right) ||
           mouse.movement != Vector2{} || mouse.wheel != Vector2{};
}

bool IsOneFingerTouch(const InputDevices& devices) {
    const size_t count = devices.Touches().size();
    return count == 1 || (count == 0 && devices.GetMouse().buttons.IsDown(MouseButton::Left));
}

bool IsMultiFingerTouch(const InputDevices& devices) {
    const size_t count = devices.Touches().size();
    return count > 1 || (count == 0 && devices.GetMouse().buttons.IsDown(MouseButton::Right));
}

Vector2 OneFingerPosition(const InputDevices& devices) {
    return devices.Touches().empty() ? devices.GetMouse().position : devices.Touches().front().position;
}

Vector2 MultiFingerPosition(const InputDevices& devices) {
    const std::vector<Touch>& touches = devices.Touches();
    return touches.size() < 2 ? OneFingerPosition(devices) : (touches[0].position + touches[1].position) * 0.5f;
}

} // namespace warren::InputExtensions
