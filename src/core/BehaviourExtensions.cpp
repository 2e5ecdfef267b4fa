/*
 * Wraps callbacks in routines from Wait and starts them on a component. The functions that take a
 * single callback all go through Start, which turns away owners that can't run a routine;
 * WaitAllCoroutine is itself a routine and starts its parts on the owner directly.
 */
#include "core/BehaviourExtensions.h"

#include "core/Logger.h"

namespace warren::BehaviourExtensions {
namespace {

// A destroyed owner is turned away silently, an inactive one with a warning. Both get an empty
// handle.
RoutineHandle Start(Component& owner, Routine routine) {
    if (owner.IsDestroyed())
        return {};
    if (!owner.IsActiveAndEnabled()) {
        LogWarning(owner, "Not active and enabled, cannot run Coroutine");
        return {};
    }
    return owner.StartRoutine(std::move(routine));
}

} // namespace

RoutineHandle InUpdates(Component& owner, Frames updates, Callback callback) {
    return Start(owner, Wait::ForUpdates(updates, std::move(callback)));
}

RoutineHandle InFixedUpdates(Component& owner, FixedSteps ticks, Callback callback) {
    return Start(owner, Wait::ForFixedUpdates(ticks, std::move(callback)));
}

RoutineHandle InSeconds(Component& owner, Seconds seconds, Callback callback) {
    return Start(owner, Wait::ForSeconds(seconds, std::move(callback)));
}

RoutineHandle OnEndOfFrame(Component& owner, Callback callback) {
    return Start(owner, Wait::ForEndOfFrame(std::move(callback)));
}

RoutineHandle WaitUntilFixed(Component& owner, std::function<bool()> predicate, Callback callback) {
    return Start(owner, Wait::UntilFixed(std::move(predicate), std::move(callback)));
}

Routine WaitAllCoroutine(Ref<Component> owner, Callback completion, std::vector<Routine> routines) {
    std::vector<RoutineHandle> started;
    for (Routine& routine : routines) {
        // Stops if one of the routines started so far has destroyed the owner.
        if (!owner)
            co_return;
        started.push_back(owner->StartRoutine(std::move(routine)));
    }
    // Waiting for one handle after another takes no longer than the slowest routine, because all
    // have been started already. Those that have ended are skipped.
    for (const RoutineHandle& handle : started) {
        if (handle.IsRunning())
            co_await handle;
    }
    if (completion)
        completion();
}

} // namespace warren::BehaviourExtensions
