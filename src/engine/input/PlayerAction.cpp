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

void PlayerAction::ReadFrom(const InputDevices& devices) {
    isDown = std::ranges::any_of(bindings, [&](const Binding& binding) { return IsDown(binding, devices); });
}

} // namespace warren
