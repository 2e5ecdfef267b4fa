#pragma once

#include "engine/input/InputDevices.h"

// Where there is no touch screen, the left mouse button stands for one finger and the right one for several.
namespace warren::InputExtensions {

// Control, or Command where that key takes its place.
bool IsCommandPressed(const InputDevices& devices);
bool IsAltPressed(const InputDevices& devices);
bool IsShiftPressed(const InputDevices& devices);

// Moved, scrolled or clicked in this frame.
bool IsMouseActive(const InputDevices& devices);

bool IsOneFingerTouch(const std::vector<Touch>& fingers, const Mouse& mouse);
bool IsMultiFingerTouch(const std::vector<Touch>& fingers, const Mouse& mouse);
Vector2 OneFingerPosition(const std::vector<Touch>& fingers, const Mouse& mouse);
// The middle between the first two fingers.
Vector2 MultiFingerPosition(const std::vector<Touch>& fingers, const Mouse& mouse);

} // namespace warren::InputExtensions
