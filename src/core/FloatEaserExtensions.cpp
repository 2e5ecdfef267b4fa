/*
 * Runs a FloatEaser as a coroutine that waits for a frame, advances the easer by the scene's clock
 * and passes the value to a callback. The scale functions put the caller's callback behind one
 * that writes the scale, then use the same loop.
 */
#include "core/FloatEaserExtensions.h"

#include "engine/Scene.h"

namespace warren::FloatEaserExtensions {
namespace {

Update ScaleOf(SceneObject& object, Update update) {
    return [scaled = Ref(&object), update = std::move(update)](float value) {
        scaled->scale = {value, value, value};
        if (update)
            update(value);
    };
}

} // namespace

// The routine advances its own copy of the easer, so the caller's easer stays as it was.
Routine AnimateRoutine(FloatEaser easer, Ref<SceneObject> object, Update update, Completion completion) {
    while (object && !easer.IsComplete()) {
        co_await NextFrame{};
        // The object may have been destroyed during the wait.
        if (object)
            update(easer.Update(object->GetScene().clock.delta));
    }
    if (object && completion)
        completion();
}

RoutineHandle AnimateValue(Component& owner, const FloatEaser& easer, Update update, Completion completion) {
    return owner.StartRoutine(AnimateRoutine(easer, &owner.Owner(), std::move(update), std::move(completion)));
}

Routine AnimateScale(const FloatEaser& easer, SceneObject& object, Completion completion) {
    return AnimateRoutine(easer, &object, ScaleOf(object, {}), std::move(completion));
}

RoutineHandle AnimateScale(Component& owner, SceneObject& object, const FloatEaser& easer, Update update,
                           Completion completion) {
    // With duration 0 a fresh easer is already complete, so the loop would end without setting the
    // scale.
    if (easer.tickDuration == 0) {
        object.scale = {easer.end, easer.end, easer.end};
        if (completion)
            completion();
        return {};
    }
    return owner.StartRoutine(
        AnimateRoutine(easer, &object, ScaleOf(object, std::move(update)), std::move(completion)));
}

} // namespace warren::FloatEaserExtensions
