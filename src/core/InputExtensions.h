#pragma once

#include "engine/input/InputDevices.h"

// Without a touchscreen, the left mouse button counts as one finger and the right one as several.
namespace warren::InputExtensions {

// "Command" is the Ctrl key, or Cmd on a Mac.
bool IsCommandPressed(const InputDevices& devices);
bool IsAltPressed(const InputDevices& devices);
bool IsShiftPressed(const InputDevices& devices);

// Whether the mouse was moved, scrolled or clicked in this frame.
bool IsMouseActive(const InputDevices& devices);

bool IsOneFingerTouch(const std::vector<Touch>& fingers, const Mouse& mouse);
bool IsMultiFingerTouch(const std::vector<Touch>& fingers, const Mouse& mouse);
Vector2 OneFingerPosition(const std::vector<Touch>& fingers, const Mouse& mouse);
// The point between the first two fingers.
Vector2 MultiFingerPosition(const std::vector<Touch>& fingers, const Mouse& mouse);

} // namespace warren::InputExtensions
