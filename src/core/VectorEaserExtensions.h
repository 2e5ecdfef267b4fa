#pragma once

#include "core/Easer.h"
#include "engine/SceneObject.h"

#include <functional>

// Eases a position, by one tick each fixed step or by the seconds of each frame. The first position is applied at
// once; completion comes one wait after the last, and never once the eased object is gone.
namespace warren::VectorEaserExtensions {

enum class Pace { Frames, FixedSteps };

using Update = std::function<void(Vector3)>;
using Completion = std::function<void()>;

Routine AnimateRoutine(VectorEaser easer, Ref<SceneObject> object, Pace pace, Update update,
                       Completion completion = {});

// To and fro, a tick each fixed step, until the object is gone. Both ways need a duration.
Routine AnimateLoopRoutine(VectorEaser to, VectorEaser fro, Ref<SceneObject> object, Update update);

// Without a duration these jump to the end and complete at once. The local position goes by fixed steps; the one
// in the world is that of the owner's object.
RoutineHandle AnimateLocalPosition(Component& owner, SceneObject& object, const VectorEaser& easer,
                                   Completion completion = {});
// The place in the interface, by frames at 60 a second, with a quadratic ease-out.
RoutineHandle AnimateAnchoredPosition(Component& owner, SceneObject& object, int tickDuration, Vector2 from, Vector2 to,
                                      Completion completion = {});
RoutineHandle AnimatePosition(Component& owner, const VectorEaser& easer, Pace pace, Completion completion = {});

} // namespace warren::VectorEaserExtensions
