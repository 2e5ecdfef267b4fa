#pragma once

#include "core/Wait.h"
#include "engine/Component.h"

#include <vector>

// Calls a function later, unless the owner is destroyed or becomes inactive before. If the owner is already inactive,
// this logs a warning and returns an empty handle, and the function is never called.
namespace warren::BehaviourExtensions {

using Callback = Wait::Callback;

RoutineHandle InUpdates(Component& owner, Frames updates, Callback callback);
RoutineHandle InFixedUpdates(Component& owner, FixedSteps ticks, Callback callback);
// InSeconds counts game time, and calls the function in the next frame at the earliest.
RoutineHandle InSeconds(Component& owner, Seconds seconds, Callback callback);
RoutineHandle OnEndOfFrame(Component& owner, Callback callback);
RoutineHandle WaitUntilFixed(Component& owner, std::function<bool()> predicate, Callback callback);

inline RoutineHandle OnUpdate(Component& owner, Callback callback) {
    return InUpdates(owner, 1, std::move(callback));
}
inline RoutineHandle OnFixedUpdate(Component& owner, Callback callback) {
    return InFixedUpdates(owner, 1, std::move(callback));
}

// Starts all routines on the owner, lets them run side by side, and calls `completion` when all of them have ended.
Routine WaitAllCoroutine(Ref<Component> owner, Callback completion, std::vector<Routine> routines);

} // namespace warren::BehaviourExtensions
