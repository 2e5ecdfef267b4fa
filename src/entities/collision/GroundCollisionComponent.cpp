/*
 * Decides which contacts ground takes part in: projectiles in flight pass over it, and an entity
 * that already stands on it isn't handled again.
 */
#include "entities/collision/GroundCollisionComponent.h"

#include "entities/ColliderComponent.h"
#include "entities/ground/FlatnessComponent.h"
#include "entities/ground/GroundedComponent.h"
#include "simulation/CollisionSystem.h"
#include "simulation/LevelEnvironment.h"

namespace warren {

bool GroundCollisionComponent::WantsContact(CollisionPhase, ColliderComponent& other) {
    const bool fliesOver = other.entity->GetObstacleType() == ObstacleType::Projectile &&
                           !FlatnessComponentExtensions::IsFlat(other.entity);
    // Asking has a side effect: the pair of colliders is also handed to the collision system to be
    // ignored.
    if (fliesOver)
        entity->environment->collisionSystem->IgnoreCollision(entity->mainCollider, &other);
    return !fliesOver;
}

// Ground that the other entity would centre on is ruled out first; for other ground the general
// rule decides.
bool GroundCollisionComponent::ShouldHandleCollisionStay(const LevelEntity& other) const {
    return GroundedComponentExtensions::GroundEntityToCenterTo(&other, false) != entity &&
           CollisionComponent::ShouldHandleCollisionStay(other);
}

} // namespace warren
