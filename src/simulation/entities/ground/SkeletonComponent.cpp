/*
 * Drives a walk of single steps with pauses between them. The pause counts up in SyncedUpdate;
 * when it is over, a step is queued in the facing direction, and the movement events begin the
 * next pause when that step completes or is cancelled. Freezing stops the cycle and thawing starts
 * it again. Pauses begin in BeginPause and end in CancelPause, which keep the flag and the counter
 * in step, and IsIdle depends on that flag.
 */
#include "simulation/entities/ground/SkeletonComponent.h"

#include "simulation/LevelEnvironment.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/animation/SkeletonAnimationComponent.h"
#include "simulation/entities/destruction/CharmableComponent.h"
#include "simulation/entities/destruction/FreezableComponent.h"
#include "simulation/entities/enemies/FollowComponent.h"
#include "simulation/entities/enemies/FollowSensor.h"
#include "simulation/entities/items/ItemInventoryComponent.h"
#include "simulation/entities/movement/CooldownComponent.h"
#include "simulation/entities/movement/MovementComponent.h"

namespace warren {

void SkeletonComponent::OnCreate() {
    MovementComponent& movement = *entity->movementComponent;
    movement.onMoveOperationWillStart.AddForever([this](MoveOperation&) { CancelPause(); });
    movement.onMoveOperationDidCancel.AddForever([this](MoveOperation& operation) { OnMoveCancelled(operation); });
    movement.onMoveOperationDidComplete.AddForever([this](MoveOperation& operation) {
        // Other moves don't begin a pause here. After a recoil, OnCooldownComplete does it.
        if (operation.type == MoveOperation::Type::Move)
            BeginPause();
    });
    entity->cooldownComponent->onCooldownComplete.AddForever([this] { OnCooldownComplete(); });
    entity->freezableComponent->onIsAffectedChanged.AddForever(
        [this](bool isFrozen, LevelEntity&) { OnFreezeChanged(isFrozen); });
    entity->charmableComponent->onIsAffectedChanged.AddForever([this](bool, LevelEntity&) { OnCharmChanged(); });
}

void SkeletonComponent::OnUnpooled() {
    EnemyComponent::OnUnpooled();
    const int speed = entity->tileObject->Speed();
    // At speed 3 and 4 scaled ticks per update, the next step comes in the twelfth update.
    _pauseDurationInTimeScaledTicks = speed == 1 ? 112 : speed == 3 ? 48 : 80;
    if (entity->IsInEnvironment() && entity->environment->IsSpawnComplete())
        BeginPause(); // a skeleton that was just released from a container waits before its first step
}

void SkeletonComponent::OnPool() {
    CancelPause();
}

void SkeletonComponent::OnEnvironmentSpawnComplete(LevelEnvironment&) {
    // Skeletons placed with the level were unpooled before the spawning was complete, so their
    // first pause begins here.
    BeginPause();
}

void SkeletonComponent::SyncedUpdate(int, int timeScaledTicks) {
    if (!_isPaused)
        return;
    _timeScaledTicksSincePauseBegin += timeScaledTicks;
    if (_timeScaledTicksSincePauseBegin < _pauseDurationInTimeScaledTicks)
        return;
    // Ends the pause first, or the next update would queue another step.
    CancelPause();
    MovementComponentExtensions::QueueMoveByEntity(*entity, entity->movementComponent->FacingDirection(), entity);
}

void SkeletonComponent::BeginPause() {
    _timeScaledTicksSincePauseBegin = 0;
    // A frozen skeleton gets no pause; OnFreezeChanged begins one when it thaws.
    _isPaused = !FreezableComponentExtensions::IsAnimationFrozen(entity);
    Wake();
}

void SkeletonComponent::CancelPause() {
    _timeScaledTicksSincePauseBegin = 0;
    _isPaused = false;
}

// Turns around if the step would have led off the ground.
void SkeletonComponent::OnMoveCancelled(const MoveOperation& operation) {
    // A failed push by another entity doesn't turn the skeleton around. If there was ground to
    // land on, it also keeps its direction, and tries again after the pause.
    const bool isOwnMove = !operation.mover || operation.mover == entity;
    if (operation.type == MoveOperation::Type::Move && isOwnMove && !operation.ProjectedLandingEntity())
        entity->movementComponent->TurnAround();
    BeginPause();
}

void SkeletonComponent::OnCooldownComplete() {
    const MoveOperationPtr& lastMove = entity->movementComponent->lastMoveOperation;
    if (lastMove && lastMove->type == MoveOperation::Type::Recoil) {
        entity->movementComponent->TurnAround();
        entity->skeletonAnimationComponent->PlayIdleAnimation();
    }
    BeginPause();
}

void SkeletonComponent::OnFreezeChanged(bool isFrozen) {
    // While the entity is being pooled, the end of a freeze must not begin a new pause. With an
    // ice crown, the skeleton ignores the change.
    if (entity->isPooling || ItemInventoryComponentExtensions::HasCrown(entity, ElementalType::Ice))
        return;
    if (isFrozen) {
        CancelPause();
        return;
    }
    entity->skeletonAnimationComponent->PlayIdleAnimation();
    // Begins a whole pause: at speed 3, a skeleton frozen after 40 of its 48 ticks waits 48 more.
    BeginPause();
}

// Makes other characters notice this one again, because its friends and enemies have swapped.
void SkeletonComponent::OnCharmChanged() {
    if (!entity->IsInEnvironment())
        return;
    for (const LevelEntity* other : entity->environment->AllEntities()) {
        if (other->followComponent && other->followComponent->followSensor)
            other->followComponent->followSensor->RemoveIgnoredFriendlyCollision(entity);
    }
}

} // namespace warren
