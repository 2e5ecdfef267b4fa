#include "simulation/entities/destruction/EnemyFreezableComponent.h"

#include "simulation/FollowSystem.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/collision/PushComponent.h"
#include "simulation/entities/enemies/AttackComponent.h"
#include "simulation/entities/ground/GroundComponent.h"
#include "simulation/entities/ground/GroundedComponent.h"
#include "simulation/entities/movement/MovementComponent.h"

namespace warren {

void EnemyFreezableComponent::AffectByEntity(LevelEntity& other) {
    FreezableComponent::AffectByEntity(other);
    if (other.pushComponent)
        other.pushComponent->PreventPushUntilNextFrame();
    if (!isAffected)
        return;
    if (entity->attackComponent && entity->attackComponent->isAttacking)
        entity->attackComponent->EndAttack();

    // A web holds it again, however far it had struggled free. Only who is just leaving it gets away.
    LevelEntity* ground = GroundedComponentExtensions::GroundEntityToCenterTo(entity, false);
    if (!MovementComponentExtensions::CurrentMoveOperation(entity) &&
        GroundComponentExtensions::ContainsStickyEntity(ground))
        entity->groundedComponent->GroundTo(ground);
}

void EnemyFreezableComponent::Unaffect(LevelEntity& other, bool checkTouchingEntitiesForEffects) {
    FreezableComponent::Unaffect(other, checkTouchingEntitiesForEffects);
    if (entity->environment)
        entity->environment->followSystem->QueueFollowerForUpdate(*entity);
}

} // namespace warren
