/*
 * Lets the local player trigger a lock once, and destroys the lock when the unlock time is over.
 */
#include "simulation/entities/machines/LockTriggerComponent.h"

#include "engine/Record.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/destruction/DestroyComponent.h"

namespace warren {

const Record<LockTriggerComponent>& LockTriggerComponent::Settings() {
    static const Record<LockTriggerComponent> Fields = {
        Component::Settings(),
        {"unlockDurationInTicks", &LockTriggerComponent::unlockDurationInTicks},
    };
    return Fields;
}

bool LockTriggerComponent::ShouldTriggerByEntity(const LevelEntity& other) const {
    return !isTriggered && !DestroyComponentExtensions::IsDestroyed(entity) &&
           !DestroyComponentExtensions::IsDestroyed(&other) && &other == entity->environment->localPlayer;
}

void LockTriggerComponent::TriggerDidUpdate() {
    // The default of 16 is reached at 32 time-scaled ticks.
    const bool isUnlocked = timeScaledTicksSinceTrigger >= 2 * unlockDurationInTicks;
    // Something else may have destroyed the lock since the trigger, and updates may go on after
    // the time is up, so the state is checked again each time.
    if (isUnlocked && !DestroyComponentExtensions::IsDestroyed(entity) &&
        DestroyComponentExtensions::IsDestroyComponentEnabled(entity))
        entity->destroyComponent->DestroyByEntity(*entity);
}

} // namespace warren
