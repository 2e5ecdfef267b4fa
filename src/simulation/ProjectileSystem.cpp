/*
 * Holds shots back until the system's update and then works through them in the order in which
 * they were queued. A projectile that still exists either begins to ease towards its end point or
 * is destroyed by a shield close to its shooter.
 */
#include "simulation/ProjectileSystem.h"

#include "simulation/entities/destruction/DestroyComponent.h"
#include "simulation/entities/destruction/ProjectileComponent.h"
#include "simulation/entities/destruction/ProjectileShooterComponent.h"
#include "simulation/entities/ground/WallShieldComponent.h"

namespace warren {

void ProjectileSystem::QueueProjectileMovement(LevelEntity& projectile, Direction direction) {
    _queuedProjectileMovements.push_back({&projectile, direction});
}

void ProjectileSystem::SyncedUpdate() {
    for (const QueuedProjectileMovement& launch : _queuedProjectileMovements) {
        if (LevelEntity* projectile = launch.projectile.Get())
            StartFlight(*projectile, launch.direction);
    }
    _queuedProjectileMovements.clear();
}

// Starts the flight. Destroys the projectile instead if there is a shield between the shooter and the point where the
// flight starts.
void ProjectileSystem::StartFlight(LevelEntity& projectile, Direction direction) {
    ProjectileComponent& flight = *projectile.projectileComponent;
    LevelEntity* shield = ShieldComponentExtensions::GetCurrentShield(&projectile);
    const LevelEntity* shooter = flight.shooter.Get();
    // With a projectileSpawnDistance of 1, a shield up to 0.9 away from the projectile stops it.
    // If the shooter no longer exists, there is no distance to compare with and the flight starts.
    if (shield && shooter &&
        projectile.DistanceTo(*shield) <= shooter->projectileShooterComponent->projectileSpawnDistance - 0.1f) {
        projectile.destroyComponent->DestroyByEntity(*shield);
        return;
    }
    // The flight ends shootDistance away from where the projectile is now, not from the shooter.
    const Vector2 way = DirectionExtensions::ToVector2(direction) * flight.shootDistance;
    flight.EaseThenDestroy(flight.LifetimeTimeScaledTicks(), projectile.WorldCenter() + way);
}

} // namespace warren
