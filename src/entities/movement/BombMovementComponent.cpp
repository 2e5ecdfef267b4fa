/*
 * Starting to move a bomb can trigger it: after the base class has handled the operation, the
 * mover is offered to the entity's trigger.
 */
#include "entities/movement/BombMovementComponent.h"

#include "entities/LevelEntity.h"
#include "entities/machines/TriggerComponent.h"

namespace warren {

void BombMovementComponent::MoveOperationWillStart(MoveOperation& operation) {
    MovementComponent::MoveOperationWillStart(operation);
    // An operation may have no mover.
    if (operation.mover && entity->triggerComponent->ShouldTriggerByEntity(*operation.mover))
        entity->triggerComponent->TriggerByEntity(*operation.mover);
}

} // namespace warren
