/*
 * Filters what touches a ground entity, in two stages. Projectiles in flight are turned away while
 * contacts are collected; entities centred on this ground are turned away later, when a lasting
 * contact would take effect.
 */
#include "simulation/entities/collision/GroundCollisionComponent.h"

#include "simulation/CollisionSystem.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/ColliderComponent.h"
#include "simulation/entities/ground/FlatnessComponent.h"
#include "simulation/entities/ground/GroundedComponent.h"

namespace warren {

bool GroundCollisionComponent::WantsContact(CollisionPhase, ColliderComponent& other) {
    const bool fliesOver = other.entity->GetObstacleType() == ObstacleType::Projectile &&
                           !FlatnessComponentExtensions::IsFlat(other.entity);
    // Also tells the collision system to ignore this pair of colliders.
    if (fliesOver)
        entity->environment->collisionSystem->IgnoreCollision(entity->mainCollider, &other);
    return !fliesOver;
}

bool GroundCollisionComponent::ShouldHandleCollisionStay(const LevelEntity& other) const {
    // An entity that merely overlaps this tile from a neighbouring one still goes on to the base
    // check.
    return GroundedComponentExtensions::GroundEntityToCenterTo(&other, false) != entity &&
           CollisionComponent::ShouldHandleCollisionStay(other);
}

} // namespace warren
