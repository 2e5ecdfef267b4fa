#pragma once

#include "engine/input/PlayerAction.h"

#include <array>
#include <optional>

namespace warren::PlayerActionExtensions {

// The button in the middle of a controller, under the names that its makers give it.
inline constexpr std::array StartControls = {ControllerControl::Start, ControllerControl::Plus, ControllerControl::Menu,
                                             ControllerControl::Pause, ControllerControl::Options};
inline constexpr std::array SelectControls = {ControllerControl::Select, ControllerControl::Minus,
                                              ControllerControl::View, ControllerControl::Share,
                                              ControllerControl::Back};

void AddControllerStartBinding(PlayerAction& action);
void AddControllerSelectBinding(PlayerAction& action);

// The first binding that is held, or null; and its place among the bindings, or -1.
const Binding* GetBindingPressed(const PlayerAction& action, const InputDevices& devices);
int GetBindingIndexPressed(const PlayerAction& action, const InputDevices& devices);

// What a badge beside a button shows.
std::optional<Key> GetPrimaryKeyboardBinding(const PlayerAction& action);
std::optional<ControllerControl> GetPrimaryControllerBinding(const PlayerAction& action);

// This frame, on the keyboard.
bool WasKeyPressed(const PlayerAction& action, const InputDevices& devices);

} // namespace warren::PlayerActionExtensions
