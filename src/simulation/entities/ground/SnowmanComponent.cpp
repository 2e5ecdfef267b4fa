/*
 * Switches the crushing of the collision component on when a slip begins, and off when the slip
 * ends, when the snowman freezes or when it is pooled. The end of a slip, or of a charge during
 * which the snowman froze, goes through the attack component, which delays the change by a frame;
 * the other cases clear the flag at once.
 */
#include "simulation/entities/ground/SnowmanComponent.h"

#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/collision/CollisionComponent.h"
#include "simulation/entities/destruction/FreezableComponent.h"
#include "simulation/entities/enemies/SnowmanAttackComponent.h"
#include "simulation/entities/movement/MovementComponent.h"

namespace warren {

void SnowmanComponent::OnCreate() {
    // Used later without a null check, so the entity needs a SnowmanAttackComponent.
    _attack = GetComponent<SnowmanAttackComponent>();
    entity->movementComponent->onMoveOperationWillStart.AddForever(
        [this](MoveOperation& operation) { MoveOperationWillStart(operation); });
    entity->movementComponent->onMoveOperationDidComplete.AddForever(
        [this](MoveOperation& operation) { MoveOperationDidComplete(operation); });
    entity->freezableComponent->onIsAffectedChanged.AddForever([this](bool isFrozen, LevelEntity&) {
        if (isFrozen)
            OnFreeze();
    });
}

void SnowmanComponent::OnPool() {
    entity->collisionComponent->isCrushEnabled = false;
}

void SnowmanComponent::MoveOperationWillStart(const MoveOperation& operation) {
    // A snowman that is already frozen when it slips doesn't start to crush.
    if (operation.type == MoveOperation::Type::Slip && !FreezableComponentExtensions::IsAnimationFrozen(entity))
        entity->collisionComponent->isCrushEnabled = true;
}

void SnowmanComponent::MoveOperationDidComplete(const MoveOperation& operation) {
    if (operation.type == MoveOperation::Type::Slip)
        _attack->DisableCrushNextFrame();
}

// If the snowman freezes during a charge, it still moves to the end of the tile, and crushes until then.
void SnowmanComponent::OnFreeze() {
    MoveOperation* operation = MovementComponentExtensions::CurrentMoveOperation(entity);
    // A freeze during a mere slip takes the other branch and ends the crushing at once.
    if (operation && _attack->IsCharging())
        operation->onComplete.AddForever([attack = _attack] { attack->DisableCrushNextFrame(); });
    else
        entity->collisionComponent->isCrushEnabled = false;
}

} // namespace warren
