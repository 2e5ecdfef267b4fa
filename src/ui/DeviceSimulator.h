#pragma once

#include "engine/Component.h"
#include "engine/Event.h"
#include "engine/Rect.h"
#include "engine/Screen.h"

namespace warren {

class InputDevices;

// Pretends on a desktop that the screen has a notch and round corners, to try layouts. Put one into the scene of a
// tool; a key switches from device to device.
class DeviceSimulator final : public Component {
public:
    enum class SimDevice { None, NotchedPhone };

    Event<> onSafeAreaToggled;
    const InputDevices* devices = nullptr; // set by whoever owns the screen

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
