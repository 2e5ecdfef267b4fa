#pragma once

#include "core/Direction.h"
#include "simulation/SimulationSystem.h"
#include "simulation/entities/LivingEntity.h"

#include <vector>

namespace warren {

// Sends what was shot since the last tick on its way.
class ProjectileSystem final : public SimulationSystem {
public:
    using SimulationSystem::SimulationSystem;

    void QueueProjectileMovement(LevelEntity& projectile, Direction direction);

    void SyncedUpdate() override;
    void ResetSystem() override { _launches.clear(); }

private:
    static void StartFlight(LevelEntity& projectile, Direction direction);

    struct Launch {
        LivingEntity projectile;
        Direction direction;
    };

    std::vector<Launch> _launches;
};

} // namespace warren
