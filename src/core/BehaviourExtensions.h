#pragma once

#include "core/Wait.h"
#include "engine/Component.h"

#include <vector>

// Calls back later, as long as the owner lives and its object is active. An owner that is not active now is warned
// about and gets no routine: the handle is empty and the callback never runs.
namespace warren::BehaviourExtensions {

using Callback = Wait::Callback;

RoutineHandle InUpdates(Component& owner, Frames updates, Callback callback);
RoutineHandle InFixedUpdates(Component& owner, FixedSteps ticks, Callback callback);
// Of game time; at least until the next frame.
RoutineHandle InSeconds(Component& owner, Seconds seconds, Callback callback);
RoutineHandle OnEndOfFrame(Component& owner, Callback callback);
RoutineHandle WaitUntilFixed(Component& owner, std::function<bool()> predicate, Callback callback);

inline RoutineHandle OnUpdate(Component& owner, Callback callback) {
    return InUpdates(owner, 1, std::move(callback));
}
inline RoutineHandle OnFixedUpdate(Component& owner, Callback callback) {
    return InFixedUpdates(owner, 1, std::move(callback));
}

// Starts all routines on the owner at once, and completes when the last of them has ended.
Routine WaitAllCoroutine(Ref<Component> owner, Callback completion, std::vector<Routine> routines);

} // namespace warren::BehaviourExtensions
