#pragma once

#include "core/Direction.h"
#include "engine/Vector.h"

namespace warren {

class LevelEntity;
struct MoveOperation;

// Helpers that also accept a null entity, or one that can't move. They return null, false or a zero vector then.
namespace MovementComponentExtensions {

// Queues a step, and returns it. `other` is the entity that causes the step, often `self`. Returns null and changes
// nothing if a step that another entity has queued is still waiting.
MoveOperation* QueueMoveByEntity(LevelEntity& self, Direction direction, LevelEntity* other);
// Throws the entity back from `other`. Returns the new step, which replaces a waiting one. Returns null and changes
// nothing if the entity is stuck, for example, or if it would only return to its own tile while a recoil to another
// tile is waiting.
MoveOperation* QueueRecoilByEntity(LevelEntity& self, LevelEntity& other);

// Both functions return the start direction if the entity can't move.
Direction CurrentDirection(const LevelEntity& entity);
Direction FacingDirection(const LevelEntity& entity);

MoveOperation* CurrentMoveOperation(const LevelEntity* entity);
MoveOperation* QueuedMoveOperation(const LevelEntity* entity);
bool IsRecoiling(const LevelEntity* entity);
bool IsSlipping(const LevelEntity* entity);

bool IsMovingInHole(const LevelEntity* entity);
bool IsMovingOutHole(const LevelEntity* entity);
bool IsMovingInOrOutHole(const LevelEntity* entity);
bool IsMovingInPortal(const LevelEntity* entity);
bool IsMovingOutPortal(const LevelEntity* entity);
bool IsMovingInOrOutPortal(const LevelEntity* entity);

// The ground on which the entity stands. During a step, the ground that the entity comes from.
LevelEntity* CurrentLandingEntity(const LevelEntity* entity);
Vector2 CurrentLandingPosition(const LevelEntity* entity);

// The ground where the running step ends, the ground where it began, and the position where it ends. If no step is
// running, the ground is null, and the position is that of the entity.
LevelEntity* ProjectedLandingEntity(const LevelEntity* entity);
LevelEntity* FromLandingEntity(const LevelEntity* entity);
Vector2 ProjectedLandingPosition(const LevelEntity* entity);

bool IsMovementComponentEnabled(const LevelEntity* entity);

} // namespace MovementComponentExtensions

} // namespace warren
