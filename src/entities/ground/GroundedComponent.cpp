/*
 * Links an entity to the ground entity it is centred on and holds it when something sticky lies
 * there. GroundTo makes the link and may set isStuck; a move tried while stuck comes to
 * OnStuckMoveOperation, which lets a character begin to struggle; SyncedUpdate then counts time
 * until it is free. The link has two sides, the pointer here and the ground's own record of its
 * entities, so both have to change together.
 */
#include "entities/ground/GroundedComponent.h"

#include "engine/Record.h"
#include "entities/Cues.h"
#include "entities/LevelEntity.h"
#include "entities/animation/EntityAnimationExtensions.h"
#include "entities/animation/SkeletonAnimationComponent.h"
#include "entities/destruction/FreezableComponent.h"
#include "entities/ground/GroundComponent.h"
#include "entities/ground/GroundedDelegateComponent.h"
#include "entities/machines/PositionalMovementComponent.h"
#include "entities/movement/EasingComponent.h"
#include "entities/movement/MoveAnimationComponent.h"
#include "entities/movement/MovementComponent.h"
#include "entities/movement/PositionTracker.h"

namespace warren {

const Record<GroundedComponent>& GroundedComponent::Settings() {
    static const Record<GroundedComponent> Fields = {
        Component::Settings(),
        {"stuckSound", &GroundedComponent::stuckSound},
    };
    return Fields;
}

void GroundedComponent::TakeSlots(ComponentSlots& slots) {
    Take(slots.groundedComponent, this);
}

// The stuck duration needs no reset: BeginStruggle writes it before SyncedUpdate can read it.
void GroundedComponent::OnPool() {
    groundEntityToCenterTo = nullptr;
    isStuck = false;
    _isAttemptingToUnstick = false;
    _timeScaledTicksSinceStuckAnimationStart = 0;
}

void GroundedComponent::SyncedUpdate(int, int timeScaledTicks) {
    if (!_isAttemptingToUnstick || !isStuck)
        return;
    _timeScaledTicksSinceStuckAnimationStart += timeScaledTicks;
    // With a duration of 64 and 2 scaled ticks per call, the 31st call reaches 62 and returns; the
    // 32nd reaches 64 and frees the entity.
    if (_timeScaledTicksSinceStuckAnimationStart < _stuckAnimationDurationInTimeScaledTicks)
        return;
    isStuck = false;
    _isAttemptingToUnstick = false;
    _timeScaledTicksSinceStuckAnimationStart = 0;
    if (entity->skeletonAnimationComponent)
        entity->skeletonAnimationComponent->PlayIdleAnimation();
}

// Only characters struggle.
bool GroundedComponent::ShouldStopUpdates() {
    // CanUnstick refuses whatever isn't a character, so SyncedUpdate would have nothing to count
    // for it.
    return !entity->characterComponent;
}

void GroundedComponent::GroundTo(LevelEntity* groundEntity) {
    // The old ground must let go before the pointer is overwritten, or it would go on listing this
    // entity. Passing null therefore just leaves the ground.
    if (groundEntityToCenterTo)
        groundEntityToCenterTo->groundComponent->UngroundEntity(*entity);
    groundEntityToCenterTo = groundEntity;
    if (!groundEntity)
        return;

    groundEntity->groundComponent->GroundEntity(*entity);
    entity->positionTracker->UpdatePosition(groundEntity->WorldCenter());
    entity->positionTracker->ClearTranslation();

    // A sticky entity doesn't get stuck on its own ground.
    if (!entity->stickyComponent && GroundComponentExtensions::ContainsStickyEntity(groundEntity)) {
        isStuck = true;
        // StickyComponent::OnPool clears only isStuck, so a struggle it cut short leaves this flag
        // set. Without the reset, OnStuckMoveOperation would ignore each move on the new sticky
        // ground.
        _isAttemptingToUnstick = false;
        onStuck.Raise();
    }
    // With neither kind of movement, nothing is left to ease once it sits on the centre.
    if (!entity->movementComponent && !PositionalMovementComponentExtensions::HasPositionalMovement(entity))
        entity->easingComponent->stopUpdates = true;
}

// Takes it off the named ground only. If it has been grounded elsewhere meanwhile, the pointer to
// the newer ground stays. Null is allowed.
void GroundedComponent::UngroundFrom(LevelEntity* groundEntity) {
    if (groundEntityToCenterTo == groundEntity)
        groundEntityToCenterTo = nullptr;
    if (groundEntity && groundEntity->groundComponent)
        groundEntity->groundComponent->UngroundEntity(*entity);
}

bool GroundedComponent::CanUnstick() const {
    return entity->characterComponent && !FreezableComponentExtensions::IsAnimationFrozen(entity);
}

void GroundedComponent::OnStuckMoveOperation(MoveOperation& moveOperation, LevelEntity* stickyEntity) {
    // During a struggle further moves are ignored, so they neither repeat the sound nor restart
    // the clock.
    if (!stickyEntity || _isAttemptingToUnstick)
        return;
    Cues::PlaySound(*entity, stuckSound);

    // A frozen character gets the sound and nothing more. Something that isn't a character plays
    // its move animation but stays stuck.
    if (CanUnstick())
        BeginStruggle(moveOperation.tileDirection, *stickyEntity);
    else if (!entity->characterComponent && entity->moveAnimationComponent)
        entity->moveAnimationComponent->PlayAnimation(*entity->movementComponent, moveOperation);
}

void GroundedComponent::BeginStruggle(Direction direction, const LevelEntity& stickyEntity) {
    using namespace EntityAnimationExtensions;

    _isAttemptingToUnstick = true;
    _timeScaledTicksSinceStuckAnimationStart = 0;
    // Read once at the start, so a later change of speed doesn't alter a struggle under way.
    _stuckAnimationDurationInTimeScaledTicks = entity->movementComponent->StuckDurationInTimeScaledTicks();

    entity->movementComponent->SetFacingDirection(direction);
    SetSkeletonAnimation(*entity, AnimationTrack::Primary, "stuck", false, direction);
    SetSkeletonAnimation(stickyEntity, AnimationTrack::Primary, "stretch", false, direction);
}

namespace GroundedComponentExtensions {

// An entity's own grounded component decides even when its ground is null; the delegate is asked
// only when there is no such component.
LevelEntity* GroundEntityToCenterTo(const LevelEntity* entity, bool includeGroundedDelegate) {
    if (!entity)
        return nullptr;
    if (entity->groundedComponent)
        return entity->groundedComponent->groundEntityToCenterTo;
    if (includeGroundedDelegate && entity->groundedDelegateComponent)
        return entity->groundedDelegateComponent->GroundEntityToCenterTo();
    return nullptr;
}

// Stricter than having a ground: a disabled component doesn't count, and delegates aren't asked.
bool IsGrounded(const LevelEntity* entity) {
    return entity && entity->groundedComponent && entity->groundedComponent->groundEntityToCenterTo &&
           entity->groundedComponent->IsEnabled();
}

} // namespace GroundedComponentExtensions

} // namespace warren
