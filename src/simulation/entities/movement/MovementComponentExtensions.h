#pragma once

#include "core/Direction.h"
#include "engine/Vector.h"

namespace warren {

class LevelEntity;
struct MoveOperation;

// What others ask of an entity that may be missing or unable to move: then the answer is null, false, or a zero vector.
namespace MovementComponentExtensions {

// Both give the queued step, or null when the one that waits already keeps its place.
//
// The other entity is who causes the move, often the entity itself. What somebody else has queued is not replaced.
MoveOperation* QueueMoveByEntity(LevelEntity& self, Direction direction, LevelEntity* other);
// Thrown back by the other entity; replaces whatever waits, except that a recoil keeps its direction. What can't be
// thrown back keeps what waits: it may be the player's way out.
MoveOperation* QueueRecoilByEntity(LevelEntity& self, LevelEntity& other);

// The direction in which an entity starts, when it can't move.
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

// What the entity stands on; while it moves, what it comes from.
LevelEntity* CurrentLandingEntity(const LevelEntity* entity);
Vector2 CurrentLandingPosition(const LevelEntity* entity);

// Of the running step. Without one there is no entity, and the position is where the entity is.
LevelEntity* ProjectedLandingEntity(const LevelEntity* entity);
LevelEntity* FromLandingEntity(const LevelEntity* entity);
Vector2 ProjectedLandingPosition(const LevelEntity* entity);

bool IsMovementComponentEnabled(const LevelEntity* entity);

} // namespace MovementComponentExtensions

} // namespace warren
