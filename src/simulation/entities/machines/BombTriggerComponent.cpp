/*
 * Lights a bomb when it is pushed, runs its countdown and destroys it at the end.
 * TriggerByEntity() starts the animation and the fuse sound, and TriggerDidUpdate() compares the
 * ticks since then with the countdown's length. Freezing prevents both lighting and the explosion.
 * _isFuseHeard pairs each start of the looping sound with one end, whichever of the several paths
 * stops it.
 */
#include "simulation/entities/machines/BombTriggerComponent.h"

#include "engine/Record.h"
#include "simulation/entities/Cues.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/animation/EntityAnimationExtensions.h"
#include "simulation/entities/animation/SkeletonAnimationComponent.h"
#include "simulation/entities/destruction/DestroyComponent.h"
#include "simulation/entities/destruction/FreezableComponent.h"
#include "simulation/entities/ground/GroundedComponent.h"
#include "simulation/entities/movement/MovementComponent.h"

#include <utility>

namespace warren {

const Record<BombTriggerComponent>& BombTriggerComponent::Settings() {
    static const Record<BombTriggerComponent> Fields = {
        Component::Settings(),
        {"countdownAnimationDurationInTicks", &BombTriggerComponent::countdownAnimationDurationInTicks},
        {"fuseSound", &BombTriggerComponent::fuseSound},
    };
    return Fields;
}

void BombTriggerComponent::OnCreate() {
    // Silences the fuse when destruction begins instead of waiting until the bomb is pooled. The
    // second stop in OnPool() then has no effect.
    entity->destroyComponent->onWillDestroy.AddForever([this](LevelEntity*, LevelEntity&) { StopFuseSound(); });
}

void BombTriggerComponent::OnPool() {
    StopFuseSound();
    TriggerComponent::OnPool();
}

// True for an entity that pushes the bomb, or would push it if the bomb weren't stuck. An explosion doesn't light a
// bomb but destroys it, so that bombs in a row explode in the same tick.
bool BombTriggerComponent::ShouldTriggerByEntity(const LevelEntity& other) const {
    // A bomb that is already lit can't be lit again, so further pushes don't restart its
    // countdown.
    if (isTriggered || DestroyComponentExtensions::IsDestroyed(entity))
        return false;
    if (entity->freezableComponent && entity->freezableComponent->isAffected)
        return false;
    const MoveOperation* operation = MovementComponentExtensions::CurrentMoveOperation(entity);
    const bool isPushing = operation && operation->mover == &other;
    // A stuck bomb may have no move operation to name a pusher, so the other entity's direction
    // decides.
    return isPushing || (entity->groundedComponent->isStuck && other.IsMovingTowards(*entity));
}

void BombTriggerComponent::TriggerByEntity(LevelEntity& other) {
    TriggerComponent::TriggerByEntity(other);
    PlayCountdown();
}

void BombTriggerComponent::PlayCountdown() {
    const auto countdown =
        EntityAnimationExtensions::SetSkeletonAnimation(*entity, AnimationTrack::Primary, "countdown");
    // The animation advances by half a unit per tick, which matches the factor 2 in
    // TriggerDidUpdate(): with a duration of 60, it reaches 60 at tick 120. Setting the time from
    // the ticks also lets a repeated call continue at the right place.
    if (countdown)
        countdown->SetTime(static_cast<float>(timeScaledTicksSinceTrigger) * 0.5f);
    // Repeated calls don't start a second loop.
    if (!std::exchange(_isFuseHeard, true))
        Cues::Tell(Cue::Kind::LoopingSound, *entity, fuseSound);
}

void BombTriggerComponent::PauseCountdown() {
    // A time scale of 0 holds the animation at its current frame.
    if (entity->skeletonAnimationComponent)
        entity->skeletonAnimationComponent->SetTimeScale(AnimationTrack::Primary, 0);
    StopFuseSound();
}

void BombTriggerComponent::StopFuseSound() {
    if (std::exchange(_isFuseHeard, false))
        Cues::Tell(Cue::Kind::EndOfLoopingSound, *entity, fuseSound);
}

void BombTriggerComponent::TriggerDidUpdate() {
    // The comparison must not be an exact match: a bomb that is frozen when its time runs out
    // stays whole, and is destroyed at the first update after it thaws.
    const bool isBurntDown = timeScaledTicksSinceTrigger >= 2 * countdownAnimationDurationInTicks;
    const bool isFrozen = entity->freezableComponent && entity->freezableComponent->isAffected;
    // The bomb counts as its own destroyer, and the destroy component can still refuse.
    if (isBurntDown && !isFrozen && entity->destroyComponent->ShouldDestroyByEntity(*entity))
        entity->destroyComponent->DestroyByEntity(*entity);
}

} // namespace warren
