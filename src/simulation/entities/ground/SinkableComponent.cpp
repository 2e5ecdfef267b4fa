/*
 * Eases an entity into the nearest cell, plays its vanishing animation and calls the completion
 * when a countdown ends. SinkAndVanish starts all of this, and SyncedUpdate runs the countdown,
 * which follows the scaled game time and doesn't listen for the end of the animation. The sinking
 * flag stays set after the completion, until OnPool clears it, so one stay outside the pool allows
 * one sinking.
 */
#include "simulation/entities/ground/SinkableComponent.h"

#include "engine/Record.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/Cues.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/animation/EntityAnimationExtensions.h"
#include "simulation/entities/enemies/AttackComponent.h"
#include "simulation/entities/ground/Sand.h"
#include "simulation/entities/movement/EasingComponent.h"
#include "simulation/entities/movement/MovementComponent.h"

#include <utility>

namespace warren {

using namespace EntityAnimationExtensions;

const Record<SinkableComponent>& SinkableComponent::Settings() {
    static const Record<SinkableComponent> Fields = {
        Component::Settings(),
        {"alwaysSink", &SinkableComponent::alwaysSink},
        {"alwaysLongWait", &SinkableComponent::alwaysLongWait},
        {"animationTickOverride", &SinkableComponent::animationTickOverride},
    };
    return Fields;
}

void SinkableComponent::OnPool() {
    isSinking = false;
    _ticksUntilVanishComplete = 0;
    // A completion that is still waiting is dropped without a call.
    _onVanishComplete = nullptr;
}

void SinkableComponent::SyncedUpdate(int, int timeScaledTicks) {
    if (!isSinking || !_onVanishComplete)
        return;
    _ticksUntilVanishComplete -= timeScaledTicks;
    // The member is emptied before the call, so the completion can't run twice, even if it pools
    // this entity. The countdown may pass zero: 30 ticks in steps of 4 end at -2 in the eighth
    // update.
    if (_ticksUntilVanishComplete <= 0)
        std::exchange(_onVanishComplete, nullptr)();
}

void SinkableComponent::SinkAndVanish(Completion onVanishComplete) {
    constexpr int EaseDurationInTimeScaledTicks = 30;
    if (isSinking)
        return;
    isSinking = true;
    Wake();
    _onVanishComplete = std::move(onVanishComplete);
    if (entity->attackComponent)
        entity->attackComponent->EndAttack();
    EasingComponentExtensions::QueueEaseIntoNearestCoordinate(*entity, EaseDurationInTimeScaledTicks);

    // Tests the cell that the entity is eased into, so that the animation fits the place where it
    // goes under.
    const bool isOverSand = Sand::IsAtCoordinate(*entity->environment, *NearestCoordinate(entity));
    const std::string_view vanishAnimation = isOverSand ? "vanish" : "vanish_abyss";
    ResetSkeleton(*entity);
    const auto begin = SetSkeletonAnimation(*entity, AnimationTrack::Primary, "vanish_begin", false,
                                            MovementComponentExtensions::FacingDirection(*entity));
    if (begin && isOverSand)
        begin->onComplete.AddForever([this](TrackEntry&) { Cues::SpawnParticles(*entity, "VanishSandParticles"); });
    AddAnimation(*entity, AnimationTrack::Primary, vanishAnimation);

    // Halves the time for the player, who needn't watch the whole animation to know that the round is lost.
    const bool isShortWait = !alwaysLongWait && entity == entity->environment->localPlayer;
    // A rabbit without an override waits 30 ticks as the local player and 60 otherwise. An
    // override is doubled in the same way: 40 becomes 80 for other entities, or if alwaysLongWait
    // is set.
    _ticksUntilVanishComplete = WaitInTicks(vanishAnimation) * (isShortWait ? 1 : 2);
}

int SinkableComponent::WaitInTicks(std::string_view vanishAnimation) const {
    constexpr int RabbitWaitInTicks = 30;
    if (animationTickOverride > 0)
        return animationTickOverride;
    if (entity->GetSpecialType() == SpecialType::Rabbit)
        return RabbitWaitInTicks;
    return AnimationDurationInTicks(*entity, "vanish_begin") + AnimationDurationInTicks(*entity, vanishAnimation);
}

namespace SinkableComponentExtensions {

bool ShouldSink(const LevelEntity* entity) {
    // In the Hell theme, only entities with alwaysSink sink.
    return entity && entity->sinkableComponent && entity->IsInEnvironment() &&
           (entity->sinkableComponent->alwaysSink || entity->environment->GetTheme() != Theme::Hell);
}

bool IsSinking(const LevelEntity* entity) {
    return entity && entity->sinkableComponent && entity->sinkableComponent->isSinking;
}

} // namespace SinkableComponentExtensions

} // namespace warren
