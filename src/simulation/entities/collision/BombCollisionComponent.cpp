/*
 * Runs the general collision handling and then offers the other entity to the bomb's trigger.
 */
#include "simulation/entities/collision/BombCollisionComponent.h"

#include "simulation/entities/machines/TriggerComponent.h"

namespace warren {

void BombCollisionComponent::CollisionEnter(LevelEntity& other) {
    CollisionComponent::CollisionEnter(other);
    TriggerIfNeeded(other);
}

void BombCollisionComponent::CollisionStay(LevelEntity& other) {
    CollisionComponent::CollisionStay(other);
    // Asks again during the contact, because an entity that didn't meet the trigger's condition at
    // first may do so later.
    TriggerIfNeeded(other);
}

void BombCollisionComponent::TriggerIfNeeded(LevelEntity& other) {
    if (entity->triggerComponent && entity->triggerComponent->ShouldTriggerByEntity(other))
        entity->triggerComponent->TriggerByEntity(other);
}

} // namespace warren
