#pragma once

#include "core/DeviceIconManager.h"
#include "engine/input/InputDevices.h"

namespace warren {

// Notices when the player takes up another device, so that the screen shows its keys or buttons. Stands on one object
// with the DeviceIconManager; a game has one at a time.
class InputDeviceChangeListener final : public Component {
public:
    DeviceClass lastDeviceClass = DeviceClass::Keyboard;
    DeviceStyle lastDeviceStyle = DeviceStyle::Unknown;

    // Null when no scene has one.
    static InputDeviceChangeListener* Instance();

    // Raised once for each change; it outlives the listener.
    static Event<DeviceClass, DeviceStyle>& OnInputDeviceChanged();

    // To be called once the component exists; the devices must live longer.
    void ListenTo(InputDevices& devices);

    DeviceIconManager* GetDeviceIconManager() const { return GetComponent<DeviceIconManager>(); }

    void OnCreate() override;
    void Update() override;
    void OnDestroy() override;

private:
    void UpdateInputDevice(DeviceClass deviceClass, DeviceStyle style);

    const InputDevices* _devices = nullptr;
    Subscription _attached;
    Subscription _detached;
    Subscription _activeChanged;
};

} // namespace warren
