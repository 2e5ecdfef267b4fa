/*
 * Records which entity triggered this one and counts time-scaled ticks from then on, passing
 * control to TriggerDidUpdate() after each step.
 */
#include "simulation/entities/machines/TriggerComponent.h"

#include "simulation/entities/ComponentSlots.h"
#include "simulation/entities/destruction/FreezableComponent.h"

namespace warren {

void TriggerComponent::OnPool() {
    isTriggered = false;
    triggerer = nullptr;
    timeScaledTicksSinceTrigger = 0;
}

bool TriggerComponent::ShouldTriggerByEntity(const LevelEntity&) const {
    return !isTriggered;
}

// Doesn't check `isTriggered` itself, so a second call would replace the triggerer and restart the
// count from 0.
void TriggerComponent::TriggerByEntity(LevelEntity& other) {
    isTriggered = true;
    Wake();
    triggerer = &other;
    timeScaledTicksSinceTrigger = 0;
}

void TriggerComponent::SyncedUpdate(int, int timeScaledTicks) {
    if (!isTriggered || FreezableComponentExtensions::IsAnimationFrozen(entity))
        return;
    timeScaledTicksSinceTrigger += timeScaledTicks;
    TriggerDidUpdate();
}

} // namespace warren
