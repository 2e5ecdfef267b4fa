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

    // An enemy that freezes in a web gets stuck again, even if it had almost struggled free. One that is already
    // leaving the web isn't held.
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
