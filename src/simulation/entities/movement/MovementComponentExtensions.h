#pragma once

#include "core/Direction.h"
#include "engine/Vector.h"

namespace warren {

class LevelEntity;
struct MoveOperation;

// Helpers that also accept a null entity, or one that can't move. They return null, false or a zero vector then.
namespace MovementComponentExtensions {

// Both return the queued step, or null if the step that is already waiting stays.
//
// `other` is the entity that causes the move, often `self`. A step that another entity has queued isn't replaced.
MoveOperation* QueueMoveByEntity(LevelEntity& self, Direction direction, LevelEntity* other);
// Throws the entity back from `other`, in place of the step that is waiting. Does nothing if that is a recoil with a
// direction and the new one has none, or if the entity can't be thrown back: it may be waiting to escape.
MoveOperation* QueueRecoilByEntity(LevelEntity& self, LevelEntity& other);

// Both return the start direction if the entity can't move.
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

// The ground that the entity stands on or, during a step, the one that it comes from.
LevelEntity* CurrentLandingEntity(const LevelEntity* entity);
Vector2 CurrentLandingPosition(const LevelEntity* entity);

// Start and end of the running step. Without one, the entities are null and the position is the entity's own.
LevelEntity* ProjectedLandingEntity(const LevelEntity* entity);
LevelEntity* FromLandingEntity(const LevelEntity* entity);
Vector2 ProjectedLandingPosition(const LevelEntity* entity);

bool IsMovementComponentEnabled(const LevelEntity* entity);

} // namespace MovementComponentExtensions

} // namespace warren
