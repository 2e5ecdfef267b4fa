#include "simulation/entities/destruction/EnemyFreezableComponent.h"

#include "simulation/FollowSystem.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/collision/PushComponent.h"
#include "simulation/entities/enemies/AttackComponent.h"
#include "simulation/entities/ground/GroundComponent.h"
#include "simulation/entities/ground/GroundedComponent.h"

namespace warren {

void EnemyFreezableComponent::AffectByEntity(LevelEntity& other) {
    FreezableComponent::AffectByEntity(other);
    if (other.pushComponent)
        other.pushComponent->PreventPushUntilNextFrame();
    if (!isAffected || !entity->attackComponent || !entity->attackComponent->isAttacking)
        return;

    entity->attackComponent->EndAttack();
    LevelEntity* ground = GroundedComponentExtensions::GroundEntityToCenterTo(entity, false);
    if (isAffected && GroundComponentExtensions::ContainsStickyEntity(ground))
        entity->groundedComponent->GroundTo(ground);
}

void EnemyFreezableComponent::Unaffect(LevelEntity& other, bool checkTouchingEntitiesForEffects) {
    FreezableComponent::Unaffect(other, checkTouchingEntitiesForEffects);
    if (entity->environment)
        entity->environment->followSystem->QueueFollowerForUpdate(*entity);
}

} // namespace warren
