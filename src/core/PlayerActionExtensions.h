#pragma once

#include "engine/input/PlayerAction.h"

#include <array>
#include <optional>

namespace warren::PlayerActionExtensions {

// The buttons in the middle of a controller have different names, depending on the manufacturer.
inline constexpr std::array StartControls = {ControllerControl::Start, ControllerControl::Plus, ControllerControl::Menu,
                                             ControllerControl::Pause, ControllerControl::Options};
inline constexpr std::array SelectControls = {ControllerControl::Select, ControllerControl::Minus,
                                              ControllerControl::View, ControllerControl::Share,
                                              ControllerControl::Back};

void AddControllerStartBinding(PlayerAction& action);
void AddControllerSelectBinding(PlayerAction& action);

// GetBindingPressed returns the first binding that is currently held, or null. GetBindingIndexPressed returns its
// index, or -1.
const Binding* GetBindingPressed(const PlayerAction& action, const InputDevices& devices);
int GetBindingIndexPressed(const PlayerAction& action, const InputDevices& devices);

// The key or button that is shown as a hint next to a button on the screen.
std::optional<Key> GetPrimaryKeyboardBinding(const PlayerAction& action);
std::optional<ControllerControl> GetPrimaryControllerBinding(const PlayerAction& action);

// Whether the action was triggered with a key in this frame.
bool WasKeyPressed(const PlayerAction& action, const InputDevices& devices);

} // namespace warren::PlayerActionExtensions
