#pragma once

#include "core/DeviceIconManager.h"
#include "engine/input/InputDevices.h"

namespace warren {

// Detects when the player switches between keyboard and controller, so that the screen can show the right keys or
// buttons. It belongs on the same object as the DeviceIconManager, and a game has only one.
class InputDeviceChangeListener final : public Component {
public:
    DeviceClass lastDeviceClass = DeviceClass::Keyboard;
    DeviceStyle lastDeviceStyle = DeviceStyle::Unknown;

    // Null if there is none.
    static InputDeviceChangeListener* Instance();

    // Raised once per change. The event stays valid when the component is destroyed.
    static Event<DeviceClass, DeviceStyle>& OnInputDeviceChanged();

    // Call this after the component was created. `devices` must outlive it.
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
