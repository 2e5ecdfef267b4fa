/*
 * Reports which part of the screen is usable: all of it, or a fixed share of it while the notched
 * phone is simulated. The first simulator created registers itself for Instance(), and switching
 * raises an event after the device has changed, so listeners can query the new area.
 */
#include "ui/DeviceSimulator.h"

#include "core/Device.h"
#include "engine/PerGame.h"
#include "engine/Scene.h"
#include "engine/input/InputDevices.h"

namespace warren {

namespace {

Ref<DeviceSimulator>& LivingSimulator() {
    static PerGame<Ref<DeviceSimulator>> simulator;
    return *simulator;
}

} // namespace

DeviceSimulator* DeviceSimulator::Instance() {
    return LivingSimulator().Get();
}

// A second simulator removes itself, and the first stays registered.
void DeviceSimulator::OnCreate() {
    if (Instance())
        GetScene().Destroy(*this);
    else
        LivingSimulator() = this;
}

void DeviceSimulator::Update() {
    if (devices && devices->Keys().WasPressed(Key::Equals))
        ToggleSimulator();
}

void DeviceSimulator::ToggleSimulator() {
    _device = _device == SimDevice::None ? SimDevice::NotchedPhone : SimDevice::None;
    onSafeAreaToggled.Raise();
}

Rect DeviceSimulator::GetSafeArea(const Screen& screen) const {
    constexpr Rect Upright{0, 0.04187192f, 1, 0.9039409f}; // fractions of the screen
    constexpr Rect OnItsSide{0.054187194f, 0.056f, 0.89162564f, 0.944f};
    const Rect whole = WholeScreen(screen);
    if (_device == SimDevice::None)
        return whole;
    // In portrait at 1000 by 2000 pixels, the area starts at y = 84 and is 1808 high, at full
    // width.
    const Rect share = Device::IsPortrait(screen) ? Upright : OnItsSide;
    return {share.x * whole.width, share.y * whole.height, share.width * whole.width, share.height * whole.height};
}

Rect DeviceSimulator::WholeScreen(const Screen& screen) {
    return {0, 0, static_cast<float>(screen.width), static_cast<float>(screen.height)};
}

} // namespace warren
