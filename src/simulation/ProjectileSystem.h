#pragma once

#include "core/Direction.h"
#include "simulation/SimulationSystem.h"

#include <cstdint>
#include <vector>

namespace warren {

class LevelEntity;

// Sends what was shot since the last tick on its way.
class ProjectileSystem final : public SimulationSystem {
public:
    using SimulationSystem::SimulationSystem;

    void QueueProjectileMovement(LevelEntity& projectile, Direction direction);

    void SyncedUpdate() override;
    void ResetSystem() override { _launches.clear(); }

private:
    struct Launch {
        LevelEntity* projectile;
        uint32_t life;
        Direction direction;
    };

    std::vector<Launch> _launches;
};

} // namespace warren
