#pragma once

#include "core/Easer.h"
#include "engine/SceneObject.h"

#include <functional>

// Animates a number in each frame. Durations are in seconds of game time. `completion` is called in the same frame as
// the last update, but not if the object has been destroyed.
namespace warren::FloatEaserExtensions {

using Update = std::function<void(float)>;
using Completion = std::function<void()>;

// The first update comes one frame after the start.
Routine AnimateRoutine(FloatEaser easer, Ref<SceneObject> object, Update update, Completion completion = {});

RoutineHandle AnimateValue(Component& owner, const FloatEaser& easer, Update update, Completion completion = {});

// Animates the object's scale, with the same value on all axes.
Routine AnimateScale(const FloatEaser& easer, SceneObject& object, Completion completion = {});

// If the duration is 0, immediately sets the final scale and calls `completion`, but not `update`.
RoutineHandle AnimateScale(Component& owner, SceneObject& object, const FloatEaser& easer, Update update = {},
                           Completion completion = {});

} // namespace warren::FloatEaserExtensions
