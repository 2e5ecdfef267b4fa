// Whether a new step may end the running one early, so that a quick player is never kept waiting: only when the running
// one would end in peace anyway.
#include "core/FloatExtensions.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/MoveLandingProjector.h"
#include "simulation/entities/collision/CollisionComponent.h"
#include "simulation/entities/collision/PushComponent.h"
#include "simulation/entities/destruction/DestroyComponent.h"
#include "simulation/entities/enemies/AttackComponent.h"
#include "simulation/entities/ground/CharacterComponent.h"
#include "simulation/entities/ground/GroundComponent.h"
#include "simulation/entities/movement/MovementComponent.h"

namespace warren {

namespace {

// What attacks the mover on contact destroys it, and so it never bounces.
bool WillDestroyOnContact(const LevelEntity& attacker, const LevelEntity& mover) {
    const AttackComponent* attack = attacker.attackComponent;
    return attack && attack->attacksOnContact && attack->isAttacking && attack->ShouldActiveAttackDestroyEntity(mover);
}

} // namespace

// Asking can change the running step, because the check for rushing may project its landing again.
bool MovementComponent::ShouldQueueMoveOperation(const MoveOperation* operation) {
    if (!operation || DestroyComponentExtensions::IsDestroyed(entity))
        return false;
    // The order matters: both later checks dereference the running step, so the test for null has
    // to come first.
    return !_currentMoveOperation || (operation->ShouldRushCurrentMove() && ShouldRushCurrentMoveOperation()) ||
           ShouldCancelCurrentMoveOperation(*operation);
}

// Ends the running step in favour of `operation`, and returns whether it did. Rushing is tried
// first, since it lets the step complete and land, while cancelling drops it. A step must be
// running, because both checks read it.
bool MovementComponent::MakeWayFor(const MoveOperation& operation) {
    if (operation.ShouldRushCurrentMove() && ShouldRushCurrentMoveOperation()) {
        RushCurrentOperation();
        return true;
    }
    if (!ShouldCancelCurrentMoveOperation(operation))
        return false;
    // Whatever a listener queued or started meanwhile goes too.
    CancelCurrentOperation();
    ClearOperations();
    return true;
}

bool MovementComponent::ShouldCancelCurrentMoveOperation(const MoveOperation& operation) const {
    return operation.ShouldCancelCurrentMove() && _currentMoveOperation->IsCancelable();
}

// Works recursively: a pushed entity that pushes another one finishes that one first, so a row of
// crates lands from the far end back to the pusher.
void MovementComponent::RushCurrentOperation() {
    if (!_currentMoveOperation)
        return;
    if (entity->pushComponent) {
        for (const LivingEntity& pushed : entity->pushComponent->entitiesBeingPushed) {
            if (const LevelEntity* other = pushed.Get(); other && other->movementComponent)
                other->movementComponent->RushCurrentOperation();
        }
    }
    // What was pushed may have been its pusher's end.
    if (_currentMoveOperation && _currentMoveOperation->positionEaser) {
        _didRush = true;
        // Covers the rest of the step in one advance, so that it completes the same way as by
        // regular updates. With the default duration of 4 ticks, a step takes 8 time-scaled ticks;
        // after 3 of them, this advances by the remaining 5.
        AdvanceCurrentMoveOperation(static_cast<int>(_currentMoveOperation->positionEaser->TicksUntilComplete()));
    }
}

// Ground may have appeared since the landing was projected. Only a step that has a start but no
// ground at its end is projected again; a landing with ground is kept.
void MovementComponent::ProjectAgainIfOffGround(MoveOperation& operation) const {
    if (operation.ProjectedLandingEntity() || !operation.FromLandingEntity())
        return;
    // The projector receives the operation itself, so the outdated landing is cleared before the
    // call.
    operation.projectedLanding.reset();
    operation.projectedLanding = entity->environment->moveLandingProjector->ProjectedLandingForMoveOperation(operation);
}

// Call this only while a step is running. The checks go from the step itself to its landing, then
// to its neighbours and finally to the entities that it pushes.
bool MovementComponent::ShouldRushCurrentMoveOperation() {
    MoveOperation& step = *_currentMoveOperation;
    if (!step.IsRushable())
        return false;

    ProjectAgainIfOffGround(step);
    const LevelEntity* landing = step.ProjectedLandingEntity();
    // Without ground ahead and without a land potion, the step would end off the ground. It may be
    // rushed only if the entity is ground itself or will become it, and the checks below are
    // skipped then.
    if (!landing && !(entity->characterComponent && entity->characterComponent->CanUseLandPotion())) {
        const GroundComponent* ground = entity->groundComponent;
        return ground && (ground->isGround || ground->WillBeGround());
    }
    // Or a quick player would get past what goes on by itself.
    if (step.FindSequel() != MoveOperation::Sequel::None || MovementComponentExtensions::IsMovingOutHole(entity))
        return false;
    if (IsLandingTaken(landing))
        return false;

    constexpr int MinTicksBeforeOperationRushable = 1;
    // At least one tick must have passed, after rounding: an elapsed value of 0.4 gives 0 and is
    // refused, while 0.6 gives 1 and is enough. A step without an easer can't be rushed, as
    // RushCurrentOperation would do nothing.
    return step.positionEaser &&
           FloatExtensions::RoundToInt(step.positionEaser->elapsed) >= MinTicksBeforeOperationRushable &&
           ShouldRushPushedEntities();
}

// Whether somebody stands or arrives there, or will throw this entity back.
bool MovementComponent::IsLandingTaken(const LevelEntity* landing) const {
    // The search is centred on where the step ends, not on where the entity is now. The entity
    // needs a collision component here.
    const float radius = entity->collisionComponent->ColliderRadius();
    const Vector2 position = MovementComponentExtensions::ProjectedLandingPosition(entity);
    const bool isRabbit = entity->GetSpecialType() == SpecialType::Rabbit;

    for (LevelEntity* other : entity->environment->EntitiesWithinRadius(radius, position)) {
        // Rabbits don't get in each other's way, so one rabbit never makes a landing count as
        // taken for another.
        if (other == entity || (isRabbit && other->GetSpecialType() == SpecialType::Rabbit))
            continue;
        if (!other->collisionComponent || !other->collisionComponent->IsCompatibleForRecoil(*entity))
            continue;
        if (MovementComponentExtensions::ProjectedLandingEntity(other) == landing)
            return true;
        // During a step, the current landing is still the one where the step began. A crate that
        // is being pushed off this tile would therefore block its own pusher without the
        // exception.
        if (MovementComponentExtensions::CurrentLandingEntity(other) == landing && !IsPushingAway(*other))
            return true;
        // This also catches a neighbour that neither stands nor arrives on the landing but is near
        // enough to throw the entity back.
        if (other->collisionComponent->ShouldRecoilCollidingEntity(*entity) && !WillDestroyOnContact(*other, *entity))
            return true;
    }
    return false;
}

// Being pushed isn't enough: the other entity must have a running step, or else it still occupies
// its tile.
bool MovementComponent::IsPushingAway(const LevelEntity& other) const {
    return entity->pushComponent && entity->pushComponent->IsPushing(other) &&
           MovementComponentExtensions::CurrentMoveOperation(&other);
}

bool MovementComponent::ShouldRushPushedEntities() const {
    if (!entity->pushComponent)
        return true;
    for (const LivingEntity& pushed : entity->pushComponent->entitiesBeingPushed) {
        const LevelEntity* other = pushed.Get();
        const MoveOperation* step = MovementComponentExtensions::CurrentMoveOperation(other);
        // A null entity has no step either, so `other` can be dereferenced below. Entities that
        // move in another direction have no say.
        if (!step || step->tileDirection != _currentMoveOperation->tileDirection)
            continue;
        // A single pushed entity that can't finish early holds back its pusher too. The call
        // checks that entity's own landing and whatever it pushes in turn.
        if (step->type != MoveOperation::Type::Move || !other->movementComponent->ShouldRushCurrentMoveOperation())
            return false;
    }
    return true;
}

} // namespace warren
