#pragma once

#include "simulation/SimulationSystem.h"

namespace warren {

class FollowSystem final : public SimulationSystem {
public:
    using SimulationSystem::SimulationSystem;

    void SyncedUpdate() override {}
};

} // namespace warren
