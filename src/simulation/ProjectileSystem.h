/*
 * Queues launches between the shot and the system's update, which starts them all and empties the
 * queue. A reset drops waiting launches without starting them.
 */
#pragma once

#include "core/Direction.h"
#include "simulation/ISyncedUpdatableSystem.h"
#include "simulation/entities/LivingEntity.h"

#include <vector>

namespace warren {

// Starts the flight of projectiles that were shot during the tick.
class ProjectileSystem final : public ISyncedUpdatableSystem {
public:
    using ISyncedUpdatableSystem::ISyncedUpdatableSystem;

    void QueueProjectileMovement(LevelEntity& projectile, Direction direction);

    void SyncedUpdate() override;
    void ResetSystem() override { _queuedProjectileMovements.clear(); }

private:
    static void StartFlight(LevelEntity& projectile, Direction direction);

    struct QueuedProjectileMovement {
        // Not a plain pointer, because the projectile may be gone before the update, which
        // therefore checks Get() for null.
        LivingEntity projectile;
        Direction direction;
    };

    std::vector<QueuedProjectileMovement> _queuedProjectileMovements;
};

} // namespace warren
