/*
 * Decides which entities end the flight of a projectile, and halts it when one does. Height and
 * sinking are checked first and rule out a hit altogether; after that another projectile always
 * counts, while other entities must pass the exemption for the shooter, the general rule of
 * DestroyComponent and the test for solidity.
 */
#include "simulation/entities/destruction/ProjectileDestroyComponent.h"

#include "simulation/entities/collision/CollisionComponent.h"
#include "simulation/entities/destruction/ProjectileComponent.h"
#include "simulation/entities/ground/FlatnessComponent.h"
#include "simulation/entities/ground/SinkableComponent.h"
#include "simulation/entities/movement/EasingComponent.h"
#include "simulation/entities/movement/MovementComponent.h"

namespace warren {

bool ProjectileDestroyComponent::ShouldDestroyByEntity(const LevelEntity& other) const {
    const bool isFlat = FlatnessComponentExtensions::IsFlat(entity);
    if (!other.tileObject || SinkableComponentExtensions::IsSinking(&other) ||
        isFlat != FlatnessComponentExtensions::IsFlat(&other))
        return false;
    // Comes before the other tests, so two projectiles at the same height collide even if they
    // aren't solid.
    if (other.GetObstacleType() == ObstacleType::Projectile)
        return true;
    return !IsSafeFromShooter(other) && DestroyComponent::ShouldDestroyByEntity(other) &&
           CollisionComponentExtensions::IsSolid(&other);
}

// Whether the projectile can't hit the other entity, because it is the shooter or the spikes on which the shooter
// stands. A shooter that runs into the projectile is hit.
bool ProjectileDestroyComponent::IsSafeFromShooter(const LevelEntity& other) const {
    const LevelEntity* shooter = entity->projectileComponent->shooter.Get();
    if (!shooter)
        return false;
    // A shooter without a current move, or one that moves elsewhere, is spared.
    if (&other == shooter)
        return !MovementComponentExtensions::CurrentMoveOperation(shooter) || !shooter->IsMovingTowards(*entity);
    if (other.GetObstacleType() != ObstacleType::Spikes || !shooter->collisionComponent)
        return false;
    const std::vector<LevelEntity*> spikes = shooter->collisionComponent->EntitiesInContact(ObstacleType::Spikes);
    // The spikes are spared only if they are the only ones the shooter touches. If it touches two,
    // neither is exempt.
    return spikes.size() == 1 && spikes.front() == &other;
}

void ProjectileDestroyComponent::DestroyByEntity(LevelEntity& other) {
    DestroyComponent::DestroyByEntity(other);
    // Without this, the easing would carry the destroyed projectile on towards its end point.
    entity->easingComponent->StopEasing();
}

} // namespace warren
