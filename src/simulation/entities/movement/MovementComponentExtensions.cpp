/*
 * Queues steps and recoils for an entity, and answers questions about its movement from the state
 * that its MovementComponent holds; nothing is stored here. The two queue functions only fill
 * `queuedMoveOperation`, so the step that they return isn't running yet. Queries about the running
 * step go through CurrentMoveOperation, which turns a null entity or an absent component into
 * null. The hole and portal checks build on the landing lookups in turn.
 */
#include "simulation/entities/movement/MovementComponentExtensions.h"

#include "simulation/LevelEnvironment.h"
#include "simulation/MoveOperationFactory.h"
#include "simulation/entities/collision/CollisionComponent.h"
#include "simulation/entities/ground/GroundComponent.h"
#include "simulation/entities/ground/GroundedComponent.h"
#include "simulation/entities/movement/MovementComponent.h"

#include <utility>

namespace warren::MovementComponentExtensions {

namespace {

// Whether the entity rests on its ground, or is being thrown back to it.
bool IsOnOwnGround(const LevelEntity& entity) {
    const MoveOperation* step = CurrentMoveOperation(&entity);
    // A recoil without a tile direction leads back to the tile where the entity started, so it
    // counts as being at home.
    return !step || (step->type == MoveOperation::Type::Recoil && step->tileDirection == Direction::None);
}

} // namespace

MoveOperation* QueueMoveByEntity(LevelEntity& self, Direction direction, LevelEntity* other) {
    MoveOperationPtr& queued = self.movementComponent->queuedMoveOperation;
    // The entity's own waiting step is replaced, so the last request before the update wins. Only
    // a step with another mover keeps its place.
    if (queued && queued->mover != &self)
        return nullptr;
    queued = self.environment->moveOperationFactory->MoveOperationForMoveInDirection(self, direction, other);
    return queued.get();
}

MoveOperation* QueueRecoilByEntity(LevelEntity& self, LevelEntity& other) {
    const bool isDizzy = self.movementComponent->IsDizzy();
    // A dizzy entity that is on its way to another tile still gets a recoil, but one without
    // direction, which sends it back.
    if (isDizzy && IsOnOwnGround(self))
        return nullptr;
    const Direction direction = isDizzy ? Direction::None : other.collisionComponent->DirectionForRecoil(self);
    MoveOperationPtr& queued = self.movementComponent->queuedMoveOperation;
    const bool hasDirectedRecoil =
        queued && queued->type == MoveOperation::Type::Recoil && queued->tileDirection != Direction::None;
    // Two entities may throw this one before the next update. If the first queued a recoil to the
    // left and the second yields Direction::None, the first one stays. In the opposite order, the
    // directed recoil replaces the other.
    if (direction == Direction::None && hasDirectedRecoil)
        return nullptr;
    MoveOperationPtr recoil =
        self.environment->moveOperationFactory->MoveOperationForRecoilInDirection(self, direction, &other);
    // Checked before the recoil enters the queue, so that a refusal leaves the waiting step as it
    // was.
    if (!self.movementComponent->ShouldRunMoveOperation(*recoil))
        return nullptr;
    queued = std::move(recoil);
    return queued.get();
}

Direction CurrentDirection(const LevelEntity& entity) {
    return entity.movementComponent ? entity.movementComponent->direction : entity.StartDirection();
}

Direction FacingDirection(const LevelEntity& entity) {
    return entity.movementComponent ? entity.movementComponent->FacingDirection() : entity.StartDirection();
}

// The component keeps ownership. Don't hold on to the pointer across updates, because the step may
// end or be replaced.
MoveOperation* CurrentMoveOperation(const LevelEntity* entity) {
    return entity && entity->movementComponent ? entity->movementComponent->CurrentMoveOperation().get() : nullptr;
}

MoveOperation* QueuedMoveOperation(const LevelEntity* entity) {
    return entity && entity->movementComponent ? entity->movementComponent->queuedMoveOperation.get() : nullptr;
}

bool IsRecoiling(const LevelEntity* entity) {
    const MoveOperation* step = CurrentMoveOperation(entity);
    return step && step->type == MoveOperation::Type::Recoil;
}

bool IsSlipping(const LevelEntity* entity) {
    const MoveOperation* step = CurrentMoveOperation(entity);
    return step && step->type == MoveOperation::Type::Slip;
}

// Judged by where the running step ends, so an entity at rest passes on a null ground, wherever it
// stands.
bool IsMovingInHole(const LevelEntity* entity) {
    return GroundComponentExtensions::ContainsHole(ProjectedLandingEntity(entity));
}

bool IsMovingOutHole(const LevelEntity* entity) {
    return GroundComponentExtensions::ContainsHole(FromLandingEntity(entity));
}

bool IsMovingInOrOutHole(const LevelEntity* entity) {
    return IsMovingInHole(entity) || IsMovingOutHole(entity);
}

bool IsMovingInPortal(const LevelEntity* entity) {
    return GroundComponentExtensions::ContainsPortal(ProjectedLandingEntity(entity));
}

bool IsMovingOutPortal(const LevelEntity* entity) {
    return GroundComponentExtensions::ContainsPortal(FromLandingEntity(entity));
}

bool IsMovingInOrOutPortal(const LevelEntity* entity) {
    return IsMovingInPortal(entity) || IsMovingOutPortal(entity);
}

LevelEntity* CurrentLandingEntity(const LevelEntity* entity) {
    if (!entity)
        return nullptr;
    // Without a movement component there is no landing to read, so the ground is looked up from
    // where the entity is.
    if (!entity->movementComponent)
        return GroundedComponentExtensions::GroundEntityToCenterTo(entity, false);
    const auto& landing = entity->movementComponent->CurrentLanding();
    return landing ? landing->Ground() : nullptr;
}

// A zero vector can mean that there is no landing, but is also a valid position. Check
// CurrentLandingEntity if the difference matters.
Vector2 CurrentLandingPosition(const LevelEntity* entity) {
    if (!entity || !entity->movementComponent || !entity->movementComponent->CurrentLanding())
        return {};
    return entity->movementComponent->CurrentLanding()->position;
}

LevelEntity* ProjectedLandingEntity(const LevelEntity* entity) {
    const MoveOperation* step = CurrentMoveOperation(entity);
    return step ? step->ProjectedLandingEntity() : nullptr;
}

LevelEntity* FromLandingEntity(const LevelEntity* entity) {
    const MoveOperation* step = CurrentMoveOperation(entity);
    return step ? step->FromLandingEntity() : nullptr;
}

Vector2 ProjectedLandingPosition(const LevelEntity* entity) {
    if (!entity)
        return {};
    const MoveOperation* step = CurrentMoveOperation(entity);
    // A running step may have no projected landing. The entity's present position stands in for it
    // then, just as for an entity at rest.
    return step && step->projectedLanding ? step->projectedLanding->position : entity->WorldCenter();
}

bool IsMovementComponentEnabled(const LevelEntity* entity) {
    // An enabled component can still be asleep through `skipUpdates`, so both are checked.
    return entity && entity->movementComponent && entity->movementComponent->IsEnabled() &&
           !entity->movementComponent->skipUpdates;
}

} // namespace warren::MovementComponentExtensions
