#pragma once

#include "core/Easer.h"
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

// The first value comes one frame after the start.
Routine AnimateRoutine(FloatEaser easer, Ref<Graphic> graphic, std::function<void(float)> update,
                       Completion completion = {});

} // namespace warren::GraphicExtensions
