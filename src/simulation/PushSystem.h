#pragma once

#include "simulation/SimulationSystem.h"
#include "simulation/entities/LivingEntity.h"

#include <vector>

namespace warren {

// Ends pushes at the end of the tick in which the pusher's own move ended.
class PushSystem final : public SimulationSystem {
public:
    using SimulationSystem::SimulationSystem;

    void QueuePushComplete(LevelEntity* pusher);

    void SyncedUpdate() override;
    void ResetSystem() override { _completed.clear(); }

private:
    std::vector<LivingEntity> _completed;
};

} // namespace warren
