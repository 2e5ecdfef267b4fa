#pragma once

#include "core/Easer.h"
#include "engine/SceneObject.h"

#include <functional>

// Animates a position, by one tick per fixed step or by the time of each frame. The first position is set immediately.
// `completion` is called one step or frame after the final position was set, but not if the object has been destroyed.
namespace warren::VectorEaserExtensions {

enum class Pace { Frames, FixedSteps };

using Update = std::function<void(Vector3)>;
using Completion = std::function<void()>;

Routine AnimateRoutine(VectorEaser easer, Ref<SceneObject> object, Pace pace, Update update,
                       Completion completion = {});

// Moves back and forth, one tick per fixed step, until the object is destroyed. Both durations must be above 0.
Routine AnimateLoopRoutine(VectorEaser to, VectorEaser fro, Ref<SceneObject> object, Update update);

// If the duration is 0, the following functions immediately set the final position and call `completion`.
// AnimateLocalPosition uses fixed steps. AnimatePosition moves the owner's object in world coordinates.
RoutineHandle AnimateLocalPosition(Component& owner, SceneObject& object, const VectorEaser& easer,
                                   Completion completion = {});
// AnimateAnchoredPosition moves an object of the user interface, with a quadratic ease-out. Its duration is in 1/60
// seconds.
RoutineHandle AnimateAnchoredPosition(Component& owner, SceneObject& object, int tickDuration, Vector2 from, Vector2 to,
                                      Completion completion = {});
RoutineHandle AnimatePosition(Component& owner, const VectorEaser& easer, Pace pace, Completion completion = {});

} // namespace warren::VectorEaserExtensions
