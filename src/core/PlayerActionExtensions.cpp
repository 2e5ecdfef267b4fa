/*
 * Appends groups of controller buttons to an action's bindings, and searches those bindings for
 * the one that is held or the first of a kind. The order of `bindings` decides the searches: an
 * earlier binding wins over a later one, so appended buttons don't displace a button that was
 * already the primary one.
 */
#include "core/PlayerActionExtensions.h"

#include <algorithm>

namespace warren::PlayerActionExtensions {

namespace {

template<class Input> std::optional<Input> FirstOf(const PlayerAction& action) {
    for (const Binding& binding : action.bindings) {
        if (const Input* input = std::get_if<Input>(&binding))
            return *input;
    }
    return std::nullopt;
}

} // namespace

void AddControllerStartBinding(PlayerAction& action) {
    action.bindings.insert(action.bindings.end(), StartControls.begin(), StartControls.end());
}

void AddControllerSelectBinding(PlayerAction& action) {
    action.bindings.insert(action.bindings.end(), SelectControls.begin(), SelectControls.end());
}

// The pointer leads into `action.bindings`, so it must not be kept across a change of that vector,
// such as adding the start buttons.
const Binding* GetBindingPressed(const PlayerAction& action, const InputDevices& devices) {
    const int index = GetBindingIndexPressed(action, devices);
    return index < 0 ? nullptr : &action.bindings[static_cast<size_t>(index)];
}

int GetBindingIndexPressed(const PlayerAction& action, const InputDevices& devices) {
    const auto pressed =
        std::ranges::find_if(action.bindings, [&](const Binding& binding) { return IsDown(binding, devices); });
    return pressed == action.bindings.end() ? -1 : static_cast<int>(pressed - action.bindings.begin());
}

std::optional<Key> GetPrimaryKeyboardBinding(const PlayerAction& action) {
    return FirstOf<Key>(action);
}

std::optional<ControllerControl> GetPrimaryControllerBinding(const PlayerAction& action) {
    return FirstOf<ControllerControl>(action);
}

bool WasKeyPressed(const PlayerAction& action, const InputDevices& devices) {
    // The bindings are searched only in the frame of the press. A held controller button doesn't
    // count, because the binding must contain a `Key`.
    return action.WasPressed() && std::ranges::any_of(action.bindings, [&](const Binding& binding) {
               return std::holds_alternative<Key>(binding) && IsDown(binding, devices);
           });
}

} // namespace warren::PlayerActionExtensions
