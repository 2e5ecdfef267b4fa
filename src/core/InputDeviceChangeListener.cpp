/*
 * Tracks whether the last input came from the keyboard and mouse or from a controller. Update()
 * polls the devices and a subscription reports a newly active controller; both lead to
 * UpdateInputDevice(), which drops repeats and raises the event. Polling starts once ListenTo()
 * has set the devices.
 */
#include "core/InputDeviceChangeListener.h"

#include "core/InputExtensions.h"
#include "engine/Console.h"
#include "engine/PerGame.h"

namespace warren {

namespace {

InputDeviceChangeListener*& TheInstance() {
    static PerGame<InputDeviceChangeListener*> instance;
    return *instance;
}

} // namespace

InputDeviceChangeListener* InputDeviceChangeListener::Instance() {
    return TheInstance();
}

Event<DeviceClass, DeviceStyle>& InputDeviceChangeListener::OnInputDeviceChanged() {
    static PerGame<Event<DeviceClass, DeviceStyle>> event;
    return *event;
}

void InputDeviceChangeListener::ListenTo(InputDevices& devices) {
    _devices = &devices;
    _attached = devices.onControllerAttached.Add(
        [](const Controller& controller) { Console::Write(Console::Severity::Info, "Attached: " + controller.name); });
    _detached = devices.onControllerDetached.Add(
        [](const Controller& controller) { Console::Write(Console::Severity::Info, "Detached: " + controller.name); });
    // A newly active controller is reported at once, without the IsInUse() check that Update()
    // makes.
    _activeChanged = devices.onActiveControllerChanged.Add(
        [this](const Controller& controller) { UpdateInputDevice(DeviceClass::Controller, controller.style); });
}

void InputDeviceChangeListener::OnCreate() {
    // The first listener stays the instance. A later one neither replaces it nor clears it in
    // OnDestroy().
    if (!TheInstance())
        TheInstance() = this;
}

void InputDeviceChangeListener::OnDestroy() {
    if (TheInstance() == this)
        TheInstance() = nullptr;
}

void InputDeviceChangeListener::Update() {
    if (!_devices)
        return;
    // The mouse counts as keyboard. If a controller is used in the same frame, the keyboard wins.
    if (_devices->Keys().IsAnyDown() || InputExtensions::IsMouseActive(*_devices))
        UpdateInputDevice(DeviceClass::Keyboard, DeviceStyle::Unknown);
    else if (const Controller* controller = _devices->ActiveController(); controller && controller->IsInUse())
        UpdateInputDevice(DeviceClass::Controller, controller->style);
}

void InputDeviceChangeListener::UpdateInputDevice(DeviceClass deviceClass, DeviceStyle style) {
    // The style counts too, so changing to a controller of another style raises the event.
    if (deviceClass == lastDeviceClass && style == lastDeviceStyle)
        return;
    // Stored before the event is raised, so that its handlers already read the new device here.
    lastDeviceClass = deviceClass;
    lastDeviceStyle = style;
    OnInputDeviceChanged().Raise(deviceClass, style);
}

} // namespace warren
