#pragma once

#include "engine/input/InputDevices.h"

#include <compare>
#include <functional>
#include <string_view>
#include <variant>
#include <vector>

namespace warren {

// One key, pressed while another is held.
struct KeyCombination {
    Key held;
    Key key;
    friend auto operator<=>(const KeyCombination&, const KeyCombination&) = default;
};

using Binding = std::variant<Key, ControllerControl, KeyCombination>;

bool IsDown(const Binding& binding, const InputDevices& devices);
// In this frame, however short it was let go before.
bool WasPressed(const Binding& binding, const InputDevices& devices);

// Something the player can ask for with any of the keys and buttons that are bound to it.
class PlayerAction {
public:
    std::string_view name;
    std::vector<Binding> bindings;
    bool isDown = false; // from the devices, or set by whoever plays in their place

    // `isHeard` may leave bindings out.
    void ReadFrom(const InputDevices& devices, const std::function<bool(const Binding&)>& isHeard = {});

    // Once a frame; what was pressed and released is told until the next.
    void Update() {
        _isIgnored = _isIgnored && isDown;
        const bool isHeard = isDown && !_isIgnored;
        _hasChanged = isHeard != _wasDown || (isHeard && _isPressedAnew);
        _wasDown = isHeard;
    }
    bool IsHeld() const { return _wasDown; }
    bool WasPressed() const { return _hasChanged && _wasDown; }
    bool WasReleased() const { return _hasChanged && !_wasDown; }

    // What is held now was meant for somebody else: nothing more is told of it, not even its release.
    void Ignore() {
        _isIgnored = isDown;
        _wasDown = _hasChanged = false;
    }

    PlayerAction(std::string_view actionName, std::vector<Binding> defaultBindings)
        : name(actionName), bindings(std::move(defaultBindings)) {}

private:
    bool _isPressedAnew = false; // since the last frame, in which it was down too
    bool _wasDown = false;
    bool _hasChanged = false;
    bool _isIgnored = false;
};

} // namespace warren
