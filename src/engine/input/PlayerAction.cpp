/*
 * Checks bindings against the device they belong to and merges the results into a PlayerAction.
 * Controller bindings look at the active controller and are false without one. ReadFrom belongs
 * after the frame's events and before Update, which turns its results into presses and releases.
 */
#include "engine/input/PlayerAction.h"

#include <algorithm>

namespace warren {

bool IsDown(const Binding& binding, const InputDevices& devices) {
    if (const Key* key = std::get_if<Key>(&binding))
        return devices.Keys().IsDown(*key);
    if (const KeyCombination* keys = std::get_if<KeyCombination>(&binding))
        return devices.Keys().IsDown(keys->held) && devices.Keys().IsDown(keys->key);
    const Controller* controller = devices.ActiveController();
    return controller && controller->buttons.IsDown(std::get<ControllerControl>(binding));
}

bool WasPressed(const Binding& binding, const InputDevices& devices) {
    if (const Key* key = std::get_if<Key>(&binding))
        return devices.Keys().WasPressed(*key);
    // Pressing Z while Ctrl is held counts; pressing Ctrl while Z is held doesn't.
    if (const KeyCombination* keys = std::get_if<KeyCombination>(&binding))
        return IsDown(binding, devices) && devices.Keys().WasPressed(keys->key);
    const Controller* controller = devices.ActiveController();
    return controller && controller->buttons.WasPressed(std::get<ControllerControl>(binding));
}

void PlayerAction::ReadFrom(const InputDevices& devices, const std::function<bool(const Binding&)>& isHeard) {
    isDown = _isPressedAnew = false;
    for (const Binding& binding : bindings) {
        if (isHeard && !isHeard(binding))
            continue;
        isDown = isDown || IsDown(binding, devices);
        // The qualifier is needed because the member WasPressed() hides the free function.
        _isPressedAnew = _isPressedAnew || warren::WasPressed(binding, devices);
    }
}

} // namespace warren
