/*
 * Settles what happens when a piston's paddle meets another entity: it crushes it, makes it
 * bounce, or gives way. Contacts first pass Meets(), and then may make the piston retract before
 * the base class handles them. The push component supplies the geometry, namely whether a position
 * lies where the paddle ends up when extended.
 */
#include "simulation/entities/collision/PaddleCollisionComponent.h"

#include "simulation/CollisionSystem.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/collision/PaddlePushComponent.h"
#include "simulation/entities/destruction/DestroyComponent.h"
#include "simulation/entities/ground/GroundedComponent.h"
#include "simulation/entities/ground/WallShieldComponent.h"
#include "simulation/entities/machines/PaddleComponent.h"
#include "simulation/entities/machines/PistonComponent.h"
#include "simulation/entities/movement/MovementComponent.h"

namespace warren {

using namespace MovementComponentExtensions;
using DirectionExtensions::Opposite;
using ShieldComponentExtensions::IsShielded;

void PaddleCollisionComponent::OnCreate() {
    CollisionComponent::OnCreate();
    // Used below without a null check, so an entity with this component needs a
    // PaddlePushComponent as well.
    _push = GetComponent<PaddlePushComponent>();
}

PistonComponent* PaddleCollisionComponent::Piston() const {
    return entity->paddleComponent->piston;
}

bool PaddleCollisionComponent::ShouldCrushIfPinned() const {
    return isCrushEnabled || (Piston() && Piston()->IsExtended());
}

bool PaddleCollisionComponent::ShouldHandleCollisionEvent(const LevelEntity& other) const {
    // A paddle that is detached or fully retracted takes no part in collisions.
    return Piston() && !Piston()->IsRetracted() && CollisionComponent::ShouldHandleCollisionEvent(other);
}

bool PaddleCollisionComponent::ShouldRecoilCollidingEntity(LevelEntity& other) const {
    // A shielded paddle turns nobody back. It retracts instead, whatever the other entity is.
    if (IsShielded(entity))
        return false;
    const MoveOperation* move = CurrentMoveOperation(&other);
    // Don't bounce an entity that is recoiling straight into the paddle's face if the paddle is
    // going to retract for whoever moved it. With a paddle facing right, this concerns an entity
    // moving left.
    const bool willGiveWay = move && move->type == MoveOperation::Type::Recoil && move->mover &&
                             other.MovingDirection() == Opposite(FacingDirection(*entity)) &&
                             ShouldRetractByEntity(*move->mover);
    return !willGiveWay && CollisionComponent::ShouldRecoilCollidingEntity(other);
}

Direction PaddleCollisionComponent::DirectionForRecoil(const LevelEntity& other) const {
    if (IsMovingInOrOutHole(&other))
        return Direction::None;
    const LevelEntity* landing = CurrentLandingEntity(&other);
    // An entity about to land in the paddle's path is sent the way the paddle extends, whatever
    // side it came from.
    if (landing && _push->PositionIsWithinPushPath(landing->WorldCenter()))
        return entity->StartDirection();
    return CollisionComponent::DirectionForRecoil(other);
}

void PaddleCollisionComponent::CollisionEnter(LevelEntity& other) {
    if (!Meets(other))
        return;
    // What can't move blocks the paddle at once. Entities that can move get their chance to be
    // pushed, and are looked at again in CollisionStay().
    if (!IsMovementComponentEnabled(&other) && Piston()->IsPushing())
        RetractIfNeededByEntity(other);
    CollisionComponent::CollisionEnter(other);
}

void PaddleCollisionComponent::CollisionStay(LevelEntity& other) {
    if (!Meets(other))
        return;
    // A recoiling entity is judged by where it will land, not by where it is now.
    if (IsRecoiling(&other) && _push->PositionIsWithinPushPath(ProjectedLandingPosition(&other)))
        RetractIfNeededByRecoilingEntity(other);
    if (GroundedComponentExtensions::IsGrounded(&other))
        RetractIfNeededByEntity(other);
    CollisionComponent::CollisionStay(other);
}

bool PaddleCollisionComponent::Meets(const LevelEntity& other) const {
    // The piston itself is excluded, or the paddle would react to its own base.
    return Piston() && &other != Piston()->entity && IsCompatibleForRecoil(other);
}

// Retracts the paddle for an entity that was pushed and is coming back, or that is thrown against the extended paddle.
void PaddleCollisionComponent::RetractIfNeededByRecoilingEntity(LevelEntity& other) {
    if (!ShouldRecoilCollidingEntity(other) && _push->IsPushing(other))
        RetractIfNeededByEntity(other);
    // Relies on the caller's IsRecoiling() check for a current move to exist.
    const Direction direction = CurrentMoveOperation(&other)->tileDirection;
    // If the paddle extends to the right, this covers an entity thrown left or one with no
    // direction, but not one thrown up or down.
    if (Piston()->IsExtended() && (direction == Direction::None || direction == Opposite(entity->StartDirection())))
        RetractIfNeededByEntity(other);
}

void PaddleCollisionComponent::RetractIfNeededByEntity(LevelEntity& other) {
    if (!Piston() || !(ShouldRetractByEntity(other) || IsShielded(entity)))
        return;
    entity->environment->collisionSystem->WillReverseFromCollision(other, *entity);
    Piston()->Retract();
}

bool PaddleCollisionComponent::ShouldRetractByEntity(const LevelEntity& other) const {
    // An entity without an enabled destroy component can't be crushed, so the paddle has to
    // retract for it. A shield has the same effect, even if the entity would otherwise be
    // destroyed.
    const bool canDestroy = DestroyComponentExtensions::IsDestroyComponentEnabled(&other) &&
                            other.destroyComponent->ShouldDestroyByEntity(*entity);
    return !canDestroy || IsShielded(&other);
}

} // namespace warren
