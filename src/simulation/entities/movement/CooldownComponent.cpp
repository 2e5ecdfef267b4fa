/*
 * Times a pause that Cooldown() starts and SyncedUpdate() ends. At the start, an entity with a
 * follow component is taken out of the follow system's update queue; at the end it drops its old
 * path and is queued again, and `onCooldownComplete` is raised. A new move or attack cuts the
 * pause short through ResetCooldown().
 */
#include "simulation/entities/movement/CooldownComponent.h"

#include "simulation/FollowSystem.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/animation/EntityAnimationExtensions.h"
#include "simulation/entities/animation/SkeletonAnimationComponent.h"
#include "simulation/entities/enemies/AttackComponent.h"
#include "simulation/entities/enemies/FollowComponent.h"
#include "simulation/entities/movement/MovementComponent.h"

namespace warren {

// The listeners aren't removed again, so they must be added once and not at each reuse from the
// pool.
void CooldownComponent::OnCreate() {
    if (entity->movementComponent)
        entity->movementComponent->onMoveOperationWillStart.AddForever([this](MoveOperation&) { ResetCooldown(); });
    if (entity->attackComponent)
        entity->attackComponent->onAttackWillStart.AddForever([this] { ResetCooldown(); });
}

void CooldownComponent::OnPool() {
    ResetCooldown();
}

// Ends the pause silently: the event isn't raised and the follower isn't queued again.
void CooldownComponent::ResetCooldown() {
    _isCoolingDown = false;
    _timeScaledTicksSinceStart = 0;
}

void CooldownComponent::Cooldown() {
    _isCoolingDown = true;
    Wake();
    _timeScaledTicksSinceStart = 0;
    if (entity->followComponent)
        entity->environment->followSystem->DequeueFollowerFromUpdate(*entity);

    const auto animation = EntityAnimationExtensions::SetSkeletonAnimation(
        *entity, AnimationTrack::Primary, "cooldown", false, MovementComponentExtensions::FacingDirection(*entity));
    if (animation)
        animation->mixDuration = 0.2f;
}

void CooldownComponent::SyncedUpdate(int, int timeScaledTicks) {
    if (!_isCoolingDown)
        return;
    _timeScaledTicksSinceStart += timeScaledTicks;
    // At speed 1 the pause is 18 ticks, which makes 36 time-scaled ticks; at speed 3 it is 24.
    if (_timeScaledTicksSinceStart < 2 * GetCooldownDurationInTicks())
        return;

    // The reset comes first, so a listener sees the pause as over and can start a new one that
    // isn't wiped out.
    ResetCooldown();
    if (entity->skeletonAnimationComponent)
        entity->skeletonAnimationComponent->PlayIdleAnimation();
    if (entity->followComponent) {
        entity->followComponent->ClearPath();
        entity->environment->followSystem->QueueFollowerForUpdate(*entity);
    }
    onCooldownComplete.Raise();
}

int CooldownComponent::GetCooldownDurationInTicks() const {
    switch (entity->tileObject->Speed()) {
    case 1:
        return 18;
    case 3:
        return 12;
    default:
        return 15;
    }
}

namespace CooldownComponentExtensions {

bool IsCoolingDown(const LevelEntity* entity) {
    return entity && entity->cooldownComponent && entity->cooldownComponent->IsCoolingDown();
}

} // namespace CooldownComponentExtensions

} // namespace warren
