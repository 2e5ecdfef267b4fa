/*
 * Lets a rabbit set off a friendly snowman by pushing it: the snowman attacks in the direction of
 * the push instead of moving. Other entities are pushed as usual.
 */
#include "entities/collision/RabbitPushComponent.h"

#include "entities/destruction/CharmableComponent.h"
#include "entities/destruction/FreezableComponent.h"
#include "entities/enemies/SnowmanAttackComponent.h"
#include "entities/movement/MoveOperation.h"

namespace warren {

namespace {

// A frozen snowman doesn't count as friendly here, so it is pushed like other things.
bool IsFriendlySnowman(const LevelEntity& entity, const LevelEntity& rabbit) {
    return entity.GetObstacleType() == ObstacleType::Snowman && entity.charmableComponent &&
           !entity.charmableComponent->IsEnemy(&rabbit) && !FreezableComponentExtensions::IsAnimationFrozen(&entity);
}

} // namespace

// If a friendly snowman is already attacking, the push has no effect at all.
void RabbitPushComponent::QueuePushOperation(LevelEntity& other, const std::shared_ptr<MoveOperation>& moveOperation) {
    if (!IsFriendlySnowman(other, *entity))
        PushComponent::QueuePushOperation(other, moveOperation);
    else if (other.attackComponent && !other.attackComponent->isAttacking)
        other.attackComponent->AttackInDirection(moveOperation->tileDirection, entity);
}

} // namespace warren
