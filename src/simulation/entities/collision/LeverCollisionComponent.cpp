/*
 * Passes a new contact on to the lever's switch once the base class has handled it. The switch
 * decides which entities count.
 */
#include "simulation/entities/collision/LeverCollisionComponent.h"

#include "simulation/entities/machines/SwitchComponent.h"

namespace warren {

void LeverCollisionComponent::CollisionEnter(LevelEntity& other) {
    CollisionComponent::CollisionEnter(other);
    if (entity->switchComponent && entity->switchComponent->ShouldSwitchByEntity(other))
        entity->switchComponent->SwitchByEntity(&other);
}

} // namespace warren
