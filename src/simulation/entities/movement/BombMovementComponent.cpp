/*
 * Passes the mover of a starting move to the trigger component, unless there is no mover or
 * ShouldTriggerByEntity() refuses it.
 */
#include "simulation/entities/movement/BombMovementComponent.h"

#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/machines/TriggerComponent.h"

namespace warren {

void BombMovementComponent::MoveOperationWillStart(MoveOperation& operation) {
    MovementComponent::MoveOperationWillStart(operation);
    if (operation.mover && entity->triggerComponent->ShouldTriggerByEntity(*operation.mover))
        entity->triggerComponent->TriggerByEntity(*operation.mover);
}

} // namespace warren
