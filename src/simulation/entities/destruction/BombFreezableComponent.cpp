/*
 * Ties the countdown of a lit bomb to the freeze effect. Both overrides let the base class change
 * the effect first and then pause or resume the fuse that LitFuse() finds.
 */
#include "simulation/entities/destruction/BombFreezableComponent.h"

#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/machines/BombTriggerComponent.h"

namespace warren {

void BombFreezableComponent::AffectByEntity(LevelEntity& other) {
    FreezableComponent::AffectByEntity(other);
    // Read after the base call, so that the countdown is paused only if the bomb is now frozen.
    if (BombTriggerComponent* fuse = isAffected ? LitFuse() : nullptr)
        fuse->PauseCountdown();
}

void BombFreezableComponent::Unaffect(LevelEntity& other, bool checkTouchingEntitiesForEffects) {
    FreezableComponent::Unaffect(other, checkTouchingEntitiesForEffects);
    if (BombTriggerComponent* fuse = LitFuse())
        fuse->PlayCountdown();
}

// Null if the bomb isn't lit.
BombTriggerComponent* BombFreezableComponent::LitFuse() const {
    TriggerComponent* trigger = entity->triggerComponent;
    return trigger && trigger->isTriggered ? ComponentCast<BombTriggerComponent>(*trigger) : nullptr;
}

} // namespace warren
