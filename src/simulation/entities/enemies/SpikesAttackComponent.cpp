/*
 * Ties the attack to the toggle engine: starting the attack raises the spikes and ending it lowers
 * them. While the engine animates, SyncedUpdate() derives from its state and tick whether the
 * spikes are dangerous, and passes changes on to the flatness component and the callback. While it
 * doesn't, the update waits for the moment to play the warning.
 */
#include "simulation/entities/enemies/SpikesAttackComponent.h"

#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/animation/EntityAnimationExtensions.h"
#include "simulation/entities/animation/SkeletonAnimationComponent.h"
#include "simulation/entities/enemies/AttackSensor.h"
#include "simulation/entities/ground/FlatnessComponent.h"
#include "simulation/entities/machines/ToggleComponent.h"
#include "simulation/entities/machines/ToggleEngineComponent.h"

namespace warren {

void SpikesAttackComponent::OnCreate() {
    AttackComponent::OnCreate();
    // Doubled to be in time-scaled ticks, like the engine's countdown with which it is compared. A
    // warning of 15 ticks gives 30.
    _warningDurationInTimeScaledTicks = 2 * EntityAnimationExtensions::AnimationDurationInTicks(*entity, "warning");
    entity->skeletonAnimationComponent->onSpawnComplete.AddForever([this] {
        if (entity->StartsOn())
            EntityAnimationExtensions::AddAnimation(*entity, AnimationTrack::Primary, "starton");
    });
}

void SpikesAttackComponent::OnPool() {
    AttackComponent::OnPool();
    _hasWarned = false;
}

void SpikesAttackComponent::OnUnpooled() {
    AttackComponent::OnUnpooled();
    // Spikes that start raised are set up directly, because AttackInDirection() would play the
    // animation of rising. This comes after the base call so that the base class can't overwrite
    // it.
    isAttacking = entity->StartsOn();
    entity->flatnessComponent->isFlat = !isAttacking;
}

void SpikesAttackComponent::AttackInDirection(Direction direction, LevelEntity* triggerer) {
    AttackComponent::AttackInDirection(direction, triggerer);
    // Allows a new warning the next time the spikes are down.
    _hasWarned = false;
    entity->toggleEngineComponent->AnimateOn("on");
}

void SpikesAttackComponent::EndAttack() {
    AttackComponent::EndAttack();
    entity->toggleEngineComponent->AnimateOff("off");
}

bool SpikesAttackComponent::IsAttackActive() const {
    using State = ToggleEngineComponent::State;
    const ToggleEngineComponent& engine = *entity->toggleEngineComponent;
    // The spikes turn dangerous partway through rising and harmless partway through falling. If
    // attackOnTimeScaledTick is 10, tick 9 of the rise is harmless and tick 10 is not. If
    // attackOffTimeScaledTick is 6, tick 5 of the fall still harms and tick 6 doesn't.
    switch (engine.state) {
    case State::AnimatingOn:
        return engine.animationTimeScaledTick >= attackOnTimeScaledTick;
    case State::On:
        return true;
    case State::AnimatingOff:
        return engine.animationTimeScaledTick < attackOffTimeScaledTick;
    default:
        return false;
    }
}

void SpikesAttackComponent::SyncedUpdate(int gameplayTick, int timeScaledTicks) {
    AttackComponent::SyncedUpdate(gameplayTick, timeScaledTicks);
    if (!entity->toggleEngineComponent->IsAnimating()) {
        WarnIfAboutToRise();
        return;
    }

    const bool isActive = IsAttackActive();
    // isFlat should be the opposite of isActive, so equal values mean that the state has just
    // changed. This way the callback runs once per change and not on each update.
    if (entity->flatnessComponent->isFlat == isActive) {
        entity->flatnessComponent->isFlat = !isActive;
        if (onAttackActiveChanged)
            onAttackActiveChanged(isActive);
    }
    // Handles entities that stand on the rising spikes. They already touch the spikes, so there won't be a new contact.
    if (isActive)
        attackSensor->CheckTriggers();
}

void SpikesAttackComponent::WarnIfAboutToRise() {
    const ToggleEngineComponent& engine = *entity->toggleEngineComponent;
    // Warns once before each rise, and only if the engine is enabled. With a warning of 30
    // time-scaled ticks, nothing happens at 31 ticks before the toggle, and the animation starts
    // at 30, so that it ends as the spikes begin to rise.
    if (_hasWarned || entity->toggleComponent->isOn || !engine.EngineEnabled() ||
        engine.timeScaledTicksUntilToggle > _warningDurationInTimeScaledTicks)
        return;
    _hasWarned = true;
    EntityAnimationExtensions::SetSkeletonAnimation(*entity, AnimationTrack::Primary, "warning");
}

} // namespace warren
