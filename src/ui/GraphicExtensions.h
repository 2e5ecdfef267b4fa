#pragma once

#include "core/Easer.h"
#include "engine/Duration.h"
#include "ui/Graphic.h"

#include <functional>

// Eases what a graphic looks like, a step a frame.
namespace warren::GraphicExtensions {

using Completion = std::function<void()>;

// A graphic that is away keeps its alpha; whoever waits goes on at once.
RoutineHandle AnimateAlpha(Graphic& graphic, float frames, float from, float to, EaseFunction function,
                           Completion completion = {});
RoutineHandle AnimateColor(Graphic& graphic, float frames, Color from, Color to, EaseFunction function,
                           Completion completion = {});

// To that colour and back, so many times.
Routine BlinkColor(Ref<Graphic> graphic, Color color, int times);

// An object grows to that scale and shrinks back to its own.
Routine Pulsate(Ref<SceneObject> object, float to, RealSeconds expandDuration, RealSeconds retractDuration);

// The first value comes one frame after the start.
Routine AnimateRoutine(FloatEaser easer, Ref<Graphic> graphic, std::function<void(float)> update,
                       Completion completion = {});

} // namespace warren::GraphicExtensions
