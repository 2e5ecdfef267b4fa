#pragma once

#include "engine/Routine.h"

#include <functional>

// Routines that wait and then call a function. If there is nothing to wait for, they call it immediately. An empty
// function is ignored.
namespace warren::Wait {

using Callback = std::function<void()>;

Routine ForUpdates(Frames updates, Callback callback);
Routine ForFixedUpdates(FixedSteps ticks, Callback callback);
Routine ForSeconds(Seconds seconds, Callback callback);
Routine ForEndOfFrame(Callback callback);

// Checks the predicate immediately, and then after every fixed step.
Routine UntilFixed(std::function<bool()> predicate, Callback callback);

} // namespace warren::Wait
