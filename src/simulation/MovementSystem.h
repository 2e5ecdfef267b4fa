#pragma once

#include "simulation/SimulationSystem.h"

namespace warren {

class MovementSystem final : public SimulationSystem {
public:
    using SimulationSystem::SimulationSystem;

    void SyncedUpdate() override {}
};

} // namespace warren
