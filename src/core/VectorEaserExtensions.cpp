#include "core/VectorEaserExtensions.h"

#include "engine/Scene.h"

#include <cassert>

namespace warren::VectorEaserExtensions {
namespace {

using Setter = void (SceneObject::*)(Vector3);

RoutineHandle Animate(Component& owner, SceneObject& object, Setter set, const VectorEaser& easer, Pace pace,
                      Completion completion) {
    if (easer.tickDuration == 0) {
        (object.*set)(easer.end);
        if (completion)
            completion();
        return {};
    }
    const auto update = [moved = Ref(&object), set](Vector3 position) { (*moved.*set)(position); };
    return owner.StartRoutine(AnimateRoutine(easer, &object, pace, update, std::move(completion)));
}

} // namespace

Routine AnimateRoutine(VectorEaser easer, Ref<SceneObject> object, Pace pace, Update update, Completion completion) {
    while (object && !easer.IsComplete()) {
        if (pace == Pace::FixedSteps) {
            update(easer.Update(1));
            co_await NextFixedStep{};
        } else {
            update(easer.Update(object->GetScene().clock.delta));
            co_await NextFrame{};
        }
    }
    if (object && completion)
        completion();
}

Routine AnimateLoopRoutine(VectorEaser to, VectorEaser fro, Ref<SceneObject> object, Update update) {
    assert(to.tickDuration > 0 && fro.tickDuration > 0 && "it would never wait");
    while (object) {
        while (object && !to.IsComplete()) {
            update(to.Update(1));
            co_await NextFixedStep{};
        }
        to.elapsed = 0;
        std::swap(to, fro);
    }
}

RoutineHandle AnimateLocalPosition(Component& owner, SceneObject& object, const VectorEaser& easer,
                                   Completion completion) {
    return Animate(owner, object, &SceneObject::SetLocalPosition, easer, Pace::FixedSteps, std::move(completion));
}

RoutineHandle AnimateAnchoredPosition(Component& owner, SceneObject& object, int tickDuration, Vector2 from, Vector2 to,
                                      Completion completion) {
    constexpr float TargetFrameRate = 60;
    const VectorEaser easer({from.x, from.y, 0}, {to.x, to.y, 0}, static_cast<float>(tickDuration) / TargetFrameRate,
                            EaseFunction::QuadraticOut);
    return Animate(owner, object, &SceneObject::SetLocalPosition, easer, Pace::Frames, std::move(completion));
}

RoutineHandle AnimatePosition(Component& owner, const VectorEaser& easer, Pace pace, Completion completion) {
    return Animate(owner, owner.Owner(), &SceneObject::SetPosition, easer, pace, std::move(completion));
}

} // namespace warren::VectorEaserExtensions
