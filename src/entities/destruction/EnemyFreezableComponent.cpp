/*
 * Adds to general freezing what enemies need: ice interrupts their attack, and thawing queues them
 * for an update in the follow system.
 */
#include "entities/destruction/EnemyFreezableComponent.h"

#include "entities/collision/PushComponent.h"
#include "entities/enemies/AttackComponent.h"
#include "entities/ground/GroundComponent.h"
#include "entities/ground/GroundedComponent.h"
#include "simulation/FollowSystem.h"
#include "simulation/LevelEnvironment.h"

namespace warren {

void EnemyFreezableComponent::AffectByEntity(LevelEntity& other) {
    FreezableComponent::AffectByEntity(other);
    // This comes before the checks below, so the other entity can't push until the next frame even
    // if the enemy didn't freeze.
    if (other.pushComponent)
        other.pushComponent->preventPushUntilNextFrame = true;
    if (!isAffected || !entity->attackComponent || !entity->attackComponent->isAttacking)
        return;

    entity->attackComponent->EndAttack();
    LevelEntity* ground = GroundedComponentExtensions::GroundEntityToCenterTo(entity, false);
    // An enemy that is no longer affected once its attack has ended isn't grounded, nor is one
    // above ground without a sticky entity.
    if (isAffected && GroundComponentExtensions::ContainsStickyEntity(ground))
        entity->groundedComponent->GroundTo(ground);
}

void EnemyFreezableComponent::Unaffect(LevelEntity& other, bool checkTouchingEntitiesForEffects) {
    FreezableComponent::Unaffect(other, checkTouchingEntitiesForEffects);
    if (entity->environment)
        entity->environment->followSystem->QueueFollowerForUpdate(*entity);
}

} // namespace warren
