#pragma once

#include "engine/input/InputDevices.h"

#include <compare>
#include <functional>
#include <string_view>
#include <variant>
#include <vector>

namespace warren {

// A key that is pressed while another one is held, such as Ctrl+Z.
struct KeyCombination {
    Key held;
    Key key;
    friend auto operator<=>(const KeyCombination&, const KeyCombination&) = default;
};

using Binding = std::variant<Key, ControllerControl, KeyCombination>;

bool IsDown(const Binding& binding, const InputDevices& devices);
// Whether the binding was pressed in this frame, even if it has already been released.
bool WasPressed(const Binding& binding, const InputDevices& devices);

// An action that the player can trigger with any of the keys and buttons bound to it.
class PlayerAction {
public:
    std::string_view name;
    std::vector<Binding> bindings;
    bool isDown = false; // set by ReadFrom(), or directly by code that simulates the player

    // Reads whether any of the bindings is pressed. Skips those for which `isHeard` returns false.
    void ReadFrom(const InputDevices& devices, const std::function<bool(const Binding&)>& isHeard = {});

    // Call this once per frame. WasPressed() and WasReleased() then describe the changes since the previous call.
    void Update() {
        _isIgnored = _isIgnored && isDown;
        const bool isHeard = isDown && !_isIgnored;
        _hasChanged = isHeard != _wasDown || (isHeard && _isPressedAnew);
        _wasDown = isHeard;
    }
    bool IsHeld() const { return _wasDown; }
    bool WasPressed() const { return _hasChanged && _wasDown; }
    bool WasReleased() const { return _hasChanged && !_wasDown; }

    // Ignores the current press and its release. Call this if the press was meant for something else, for example for a
    // window that has just closed.
    void Ignore() {
        _isIgnored = isDown;
        _wasDown = _hasChanged = false;
    }

    PlayerAction(std::string_view actionName, std::vector<Binding> defaultBindings)
        : name(actionName), bindings(std::move(defaultBindings)) {}

private:
    bool _isPressedAnew = false; // a key of this action was pressed in this frame, even if another was already down
    bool _wasDown = false;
    bool _hasChanged = false;
    bool _isIgnored = false;
};

} // namespace warren
