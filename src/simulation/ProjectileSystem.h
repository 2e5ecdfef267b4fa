#pragma once

#include "core/Direction.h"
#include "simulation/ISyncedUpdatableSystem.h"
#include "simulation/entities/LivingEntity.h"

#include <vector>

namespace warren {

// Sends what was shot since the last tick on its way.
class ProjectileSystem final : public ISyncedUpdatableSystem {
public:
    using ISyncedUpdatableSystem::ISyncedUpdatableSystem;

    void QueueProjectileMovement(LevelEntity& projectile, Direction direction);

    void SyncedUpdate() override;
    void ResetSystem() override { _queuedProjectileMovements.clear(); }

private:
    static void StartFlight(LevelEntity& projectile, Direction direction);

    struct QueuedProjectileMovement {
        LivingEntity projectile;
        Direction direction;
    };

    std::vector<QueuedProjectileMovement> _queuedProjectileMovements;
};

} // namespace warren
