#pragma once

#include "engine/input/InputDevices.h"

#include <string_view>
#include <variant>
#include <vector>

namespace warren {

using Binding = std::variant<Key, ControllerControl>;

bool IsDown(const Binding& binding, const InputDevices& devices);

// Something the player can ask for with any of the keys and buttons that are bound to it.
class PlayerAction {
public:
    std::string_view name;
    std::vector<Binding> bindings;
    bool isDown = false; // from the devices, or set by whoever plays in their place

    void ReadFrom(const InputDevices& devices);

    // Once a frame; what was pressed and released is told until the next.
    void Update() {
        _hasChanged = isDown != _wasDown;
        _wasDown = isDown;
    }
    bool WasPressed() const { return _hasChanged && _wasDown; }
    bool WasReleased() const { return _hasChanged && !_wasDown; }

    PlayerAction(std::string_view actionName, std::vector<Binding> defaultBindings)
        : name(actionName), bindings(std::move(defaultBindings)) {}

private:
    bool _wasDown = false;
    bool _hasChanged = false;
};

} // namespace warren
