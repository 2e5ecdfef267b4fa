#pragma once

#include "engine/Component.h"
#include "engine/Event.h"
#include "engine/Rect.h"
#include "engine/Screen.h"

namespace warren {

class InputDevices;

// Simulates a screen with a notch and round corners on a desktop, to test layouts. Add it to the scene of a tool; a key
// switches between the simulated devices.
class DeviceSimulator final : public Component {
public:
    enum class SimDevice { None, NotchedPhone };

    Event<> onSafeAreaToggled;
    const InputDevices* devices = nullptr; // set by whoever adds this component; without it, no key switches the device

    static DeviceSimulator* Instance();
    static Rect WholeScreen(const Screen& screen);

    void ToggleSimulator();
    // In pixels, from the lower left corner.
    Rect GetSafeArea(const Screen& screen) const;

    void OnCreate() override;
    void Update() override;

private:
    SimDevice _device = SimDevice::None;
};

} // namespace warren
