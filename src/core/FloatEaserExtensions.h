#pragma once

#include "core/Easer.h"
#include "engine/SceneObject.h"

#include <functional>

// Eases a number frame by frame; durations are seconds of game time. Completion follows the last value in the same
// frame, and never comes once the eased object is gone.
namespace warren::FloatEaserExtensions {

using Update = std::function<void(float)>;
using Completion = std::function<void()>;

// The first value comes one frame after the start.
Routine AnimateRoutine(FloatEaser easer, Ref<SceneObject> object, Update update, Completion completion = {});

RoutineHandle AnimateValue(Component& owner, const FloatEaser& easer, Update update, Completion completion = {});

// The same scale on all axes.
Routine AnimateScale(const FloatEaser& easer, SceneObject& object, Completion completion = {});

// Without a duration the object has its last scale at once, and `update` is not called.
RoutineHandle AnimateScale(Component& owner, SceneObject& object, const FloatEaser& easer, Update update = {},
                           Completion completion = {});

} // namespace warren::FloatEaserExtensions
