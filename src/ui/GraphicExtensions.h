#pragma once

#include "core/Easer.h"
#include "engine/Duration.h"
#include "ui/Graphic.h"

#include <functional>

// Animations of a graphic. Durations are in frames.
namespace warren::GraphicExtensions {

using Completion = std::function<void()>;

// If the graphic is inactive, it keeps its alpha, and `completion` is called immediately.
RoutineHandle AnimateAlpha(Graphic& graphic, float frames, float from, float to, EaseFunction function,
                           Completion completion = {});
RoutineHandle AnimateColor(Graphic& graphic, float frames, Color from, Color to, EaseFunction function,
                           Completion completion = {});

// Switches between `color` and the graphic's own colour, so that it blinks `times` times.
Routine BlinkColor(Ref<Graphic> graphic, Color color, int times);

// Scales the object up to `to`, then back to its own scale.
Routine Pulsate(Ref<SceneObject> object, float to, RealSeconds expandDuration, RealSeconds retractDuration);

// Calls `update` with the value of the easer in each frame, beginning with the next one.
Routine AnimateRoutine(FloatEaser easer, Ref<Graphic> graphic, std::function<void(float)> update,
                       Completion completion = {});

} // namespace warren::GraphicExtensions
