#include "simulation/entities/collision/ProjectileCollisionComponent.h"

#include "simulation/CollisionSystem.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/ColliderComponent.h"
#include "simulation/entities/destruction/DestroyComponent.h"
#include "simulation/entities/ground/FlatnessComponent.h"
#include "simulation/entities/ground/GroundComponent.h"

namespace warren {

namespace {

// Does nothing if the entity has left the level: when two entities hit each other, the explosion of the first may
// already have removed the second.
void DestroyIfNeeded(LevelEntity& entity, LevelEntity& destroyer) {
    if (entity.environment && entity.destroyComponent && !entity.destroyComponent->isDestroyed)
        entity.destroyComponent->DestroyByEntity(destroyer);
}

} // namespace

bool ProjectileCollisionComponent::WantsContact(CollisionPhase, ColliderComponent& other) {
    if (!GroundComponentExtensions::IsGround(other.entity) || FlatnessComponentExtensions::IsFlat(entity))
        return true;
    entity->environment->collisionSystem->IgnoreCollision(entity->mainCollider, &other);
    return false;
}

void ProjectileCollisionComponent::CollisionEnter(LevelEntity& other) {
    CollisionComponent::CollisionEnter(other);
    if (!entity->destroyComponent || !entity->destroyComponent->ShouldDestroyByEntity(other))
        return;
    entity->destroyComponent->DestroyByEntity(other);
    if (other.GetObstacleType() == ObstacleType::Projectile)
        DestroyIfNeeded(other, *entity);
}

} // namespace warren
