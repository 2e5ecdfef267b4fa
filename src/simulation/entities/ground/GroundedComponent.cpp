/*
 * Links an entity with the ground below it from both sides: this component holds a pointer, and
 * the GroundComponent is told of each arrival and departure. GroundTo makes the link, moves the
 * entity to the centre and decides whether it gets stuck. A later attempt to move arrives in
 * OnStuckMoveOperation, which may begin a struggle. SyncedUpdate then counts the struggle's ticks
 * and sets the entity free at the end.
 */
#include "simulation/entities/ground/GroundedComponent.h"

#include "engine/Record.h"
#include "simulation/entities/Cues.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/animation/EntityAnimationExtensions.h"
#include "simulation/entities/animation/SkeletonAnimationComponent.h"
#include "simulation/entities/destruction/FreezableComponent.h"
#include "simulation/entities/ground/GroundComponent.h"
#include "simulation/entities/ground/GroundedDelegateComponent.h"
#include "simulation/entities/machines/PositionalMovementComponent.h"
#include "simulation/entities/movement/EasingComponent.h"
#include "simulation/entities/movement/MoveAnimationComponent.h"
#include "simulation/entities/movement/MovementComponent.h"
#include "simulation/entities/movement/PositionTracker.h"

namespace warren {

const Record<GroundedComponent>& GroundedComponent::Settings() {
    // Built at the first call and shared by all instances, so it holds pointers to members rather
    // than values.
    static const Record<GroundedComponent> Fields = {
        Component::Settings(),
        {"stuckSound", &GroundedComponent::stuckSound},
    };
    return Fields;
}

void GroundedComponent::OnPool() {
    // Drops only this side of the link; the ground isn't told. The struggle's duration needs no
    // reset, because BeginStruggle sets it before SyncedUpdate reads it.
    groundEntityToCenterTo = nullptr;
    isStuck = false;
    _isAttemptingToUnstick = false;
    _timeScaledTicksSinceStuckAnimationStart = 0;
}

void GroundedComponent::SyncedUpdate(int, int timeScaledTicks) {
    if (!_isAttemptingToUnstick)
        return;
    // The sum may overshoot the duration. With a duration of 20 and 8 ticks per update it goes 8,
    // 16, 24, and the struggle ends at the third update.
    _timeScaledTicksSinceStuckAnimationStart += timeScaledTicks;
    if (_timeScaledTicksSinceStuckAnimationStart < _stuckAnimationDurationInTimeScaledTicks)
        return;
    isStuck = false;
    _isAttemptingToUnstick = false;
    _timeScaledTicksSinceStuckAnimationStart = 0;
    // Idles again, unless the entity is already moving because the web was destroyed during the struggle.
    if (entity->skeletonAnimationComponent && !entity->isMoving)
        entity->skeletonAnimationComponent->PlayIdleAnimation();
}

// Only characters need updates, because only they can struggle free of something sticky.
bool GroundedComponent::ShouldStopUpdates() {
    return !entity->characterComponent;
}

void GroundedComponent::GroundTo(LevelEntity* groundEntity) {
    // The old ground has to be told before the pointer is overwritten. This also runs if the new
    // ground is the same one, so the entity then leaves and enters it again.
    if (groundEntityToCenterTo)
        groundEntityToCenterTo->groundComponent->UngroundEntity(*entity);
    groundEntityToCenterTo = groundEntity;
    // With null, the position and isStuck keep their values.
    if (!groundEntity)
        return;

    groundEntity->groundComponent->GroundEntity(*entity);
    entity->positionTracker->UpdatePosition(groundEntity->WorldCenter());
    entity->positionTracker->ClearTranslation();

    // Something sticky doesn't get stuck itself. Getting stuck also cancels a struggle in
    // progress, so the next attempt to move has to start a new one.
    if (!entity->stickyComponent && GroundComponentExtensions::ContainsStickyEntity(groundEntity)) {
        isStuck = true;
        _isAttemptingToUnstick = false;
        onStuck.Raise();
    }
    if (!entity->movementComponent && !PositionalMovementComponentExtensions::HasPositionalMovement(entity))
        entity->easingComponent->StopUpdates();
}

void GroundedComponent::UngroundFrom(LevelEntity* groundEntity) {
    // A late call for an old ground must not break a newer link. After GroundTo(B),
    // UngroundFrom(A) leaves the pointer at B but still tells A that the entity has gone.
    if (groundEntityToCenterTo == groundEntity)
        groundEntityToCenterTo = nullptr;
    if (groundEntity && groundEntity->groundComponent)
        groundEntity->groundComponent->UngroundEntity(*entity);
}

bool GroundedComponent::CanUnstick() const {
    // Doesn't look at isStuck, so callers must know that the entity is stuck.
    return entity->characterComponent && !FreezableComponentExtensions::IsAnimationFrozen(entity);
}

void GroundedComponent::OnStuckMoveOperation(MoveOperation& moveOperation, LevelEntity* stickyEntity) {
    if (!stickyEntity || _isAttemptingToUnstick)
        return;
    // The sound plays for each entity that gets this far. A character that isn't frozen then
    // struggles, a frozen one does nothing more, and anything else plays its move animation if it
    // has one.
    Cues::PlaySound(*entity, stuckSound);

    if (CanUnstick())
        BeginStruggle(moveOperation.tileDirection, *stickyEntity);
    else if (!entity->characterComponent && entity->moveAnimationComponent)
        entity->moveAnimationComponent->PlayAnimation(*entity->movementComponent, moveOperation);
}

void GroundedComponent::BeginStruggle(Direction direction, const LevelEntity& stickyEntity) {
    using namespace EntityAnimationExtensions;

    // Set before the call to Wake, so that IsIdle already returns false by then.
    _isAttemptingToUnstick = true;
    Wake();
    _timeScaledTicksSinceStuckAnimationStart = 0;
    // Read once, so a later change of the movement's values doesn't alter a struggle that has
    // begun.
    _stuckAnimationDurationInTimeScaledTicks = entity->movementComponent->StuckDurationInTimeScaledTicks();

    entity->movementComponent->SetFacingDirection(direction);
    // Both animations get the direction of the attempted move, so that the entity and the sticky
    // thing pull the same way.
    SetSkeletonAnimation(*entity, AnimationTrack::Primary, "stuck", false, direction);
    SetSkeletonAnimation(stickyEntity, AnimationTrack::Primary, "stretch", false, direction);
}

namespace GroundedComponentExtensions {

LevelEntity* GroundEntityToCenterTo(const LevelEntity* entity, bool includeGroundedDelegate) {
    if (!entity)
        return nullptr;
    // The owner is looked up without its own delegate, so this goes one step at most and can't
    // recurse forever. Without an owner, the entity's own ground counts.
    if (includeGroundedDelegate && entity->groundedDelegateComponent &&
        entity->groundedDelegateComponent->groundedDelegate)
        return entity->groundedDelegateComponent->GroundEntityToCenterTo();
    return entity->groundedComponent ? entity->groundedComponent->groundEntityToCenterTo : nullptr;
}

bool IsGrounded(const LevelEntity* entity) {
    // A disabled component counts as not grounded even if it still has a ground. Delegates are
    // ignored here.
    return entity && entity->groundedComponent && entity->groundedComponent->groundEntityToCenterTo &&
           entity->groundedComponent->IsEnabled();
}

} // namespace GroundedComponentExtensions

} // namespace warren
