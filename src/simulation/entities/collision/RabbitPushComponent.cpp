/*
 * Turns a rabbit's push against an unfrozen snowman that isn't its enemy into an attack in the
 * direction of the push, while other entities get the pushed step queued as usual.
 */
#include "simulation/entities/collision/RabbitPushComponent.h"

#include "simulation/entities/destruction/CharmableComponent.h"
#include "simulation/entities/destruction/FreezableComponent.h"
#include "simulation/entities/enemies/SnowmanAttackComponent.h"
#include "simulation/entities/movement/MoveOperation.h"

namespace warren {

namespace {

bool IsFriendlySnowman(const LevelEntity& entity, const LevelEntity& rabbit) {
    return entity.GetObstacleType() == ObstacleType::Snowman && entity.charmableComponent &&
           !entity.charmableComponent->IsEnemy(&rabbit) && !FreezableComponentExtensions::IsAnimationFrozen(&entity);
}

} // namespace

void RabbitPushComponent::QueuePushOperation(LevelEntity& other, const std::shared_ptr<MoveOperation>& moveOperation) {
    // A friendly snowman that is already attacking gets neither a step nor a new attack, though
    // Push() has recorded it as pushed.
    if (!IsFriendlySnowman(other, *entity))
        PushComponent::QueuePushOperation(other, moveOperation);
    else if (other.attackComponent && !other.attackComponent->isAttacking)
        other.attackComponent->AttackInDirection(moveOperation->tileDirection, entity);
}

} // namespace warren
