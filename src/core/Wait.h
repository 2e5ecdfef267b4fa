#pragma once

#include "engine/Routine.h"

#include <functional>

// Routines that wait and then call back. Without anything to wait for they call back as soon as they are started; an
// empty callback is skipped.
namespace warren::Wait {

using Callback = std::function<void()>;

Routine ForUpdates(Frames updates, Callback callback);
Routine ForFixedUpdates(FixedSteps ticks, Callback callback);
Routine ForSeconds(Seconds seconds, Callback callback);
Routine ForEndOfFrame(Callback callback);

// Asks at once and then after every fixed step.
Routine UntilFixed(std::function<bool()> predicate, Callback callback);

} // namespace warren::Wait
